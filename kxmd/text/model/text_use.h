#pragma once

// What an editor is told of the text that it gets.
enum TextUse : unsigned { kNewText, kExistingText, kKeepsDefaults };
