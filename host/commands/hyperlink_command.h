/*
 * Declares what adds HYPERLINK to the host's commands.
 */
#pragma once

class Commands;

void addHyperlinkCommand(Commands& commands);
