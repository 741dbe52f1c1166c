#include "fields/field_node.h"

#include <algorithm>

#include "access/working_drawing.h"
#include "fields/field_code.h"

namespace {

KxDbField* copyOf(const KxDbField& field) { return static_cast<KxDbField*>(field.clone()); }

}  // namespace

FieldNode::FieldNode() : field(new KxDbField) {}

void FieldNode::clear() {
  field.close();
  children.clear();
}

bool FieldNode::loadFromField(const KxDbField* source) {
  clear();
  if (!source) return false;
  field = KxDbObjectPointer<KxDbField>(copyOf(*source));
  for (int i = 0; i < source->childCount(); ++i) {
    KxDbField* child = nullptr;
    source->getChild(i, child);
    const KxDbObjectPointer<KxDbField> opened(child);
    auto node = std::make_unique<FieldNode>();
    if (!node->loadFromField(child)) {
      clear();
      return false;
    }
    children.push_back(std::move(node));
  }
  const KxString stored = replacePlaceholders(field->getFieldCode(), CodePlaceholder::FieldAddress,
                                              [](std::uint64_t) { return KxString(); });
  field->setFieldCode(replacePlaceholders(stored, CodePlaceholder::FieldIndex,
                                          [&](std::uint64_t i) -> std::optional<KxString> {
                                            if (i >= children.size()) return std::nullopt;
                                            return placeholderOf(children[i]->field.get());
                                          }));
  return true;
}

std::unique_ptr<FieldNode> FieldNode::clone() const {
  auto copy = std::make_unique<FieldNode>();
  for (const auto& child : children) copy->children.push_back(child->clone());
  copy->field = KxDbObjectPointer<KxDbField>(copyOf(*field));
  copy->field->setFieldCode(replacePlaceholders(field->getFieldCode(), CodePlaceholder::FieldAddress,
                                                [&](std::uint64_t address) -> std::optional<KxString> {
                                                  const std::size_t child = indexOfChild(address);
                                                  if (child == children.size()) return std::nullopt;
                                                  return placeholderOf(copy->children[child]->field.get());
                                                }));
  copy->field->evaluate();
  return copy;
}

void FieldNode::evaluate() {
  for (const auto& child : children) child->evaluate();
  field->evaluate();
}

std::size_t FieldNode::indexOfChild(std::uint64_t address) const {
  const auto found = std::find_if(children.begin(), children.end(), [&](const auto& child) {
    return child->field && reinterpret_cast<std::uintptr_t>(child->field.get()) == address;
  });
  return static_cast<std::size_t>(found - children.begin());
}

KxDbObjectPointer<KxDbField> FieldNode::commit() {
  const KxString blank = L" ";
  // An index that stands here was typed, and would show another field.
  const KxString typed = replacePlaceholders(field->getFieldCode(), CodePlaceholder::FieldIndex,
                                             [&](std::uint64_t) { return blank; });
  std::vector<std::uint64_t> addresses;
  std::vector<KxDbObjectPointer<KxDbField>> opened;
  KxArray<KxDbField*> committed;
  const KxString code =
      replacePlaceholders(typed, CodePlaceholder::FieldAddress, [&](std::uint64_t address) -> KxString {
        for (std::size_t i = 0; i < addresses.size(); ++i)
          if (addresses[i] == address) return placeholderText(CodePlaceholder::FieldIndex, i);
        const std::size_t child = indexOfChild(address);
        if (child == children.size()) return blank;
        addresses.push_back(address);
        opened.push_back(children[child]->commit());
        committed.append(opened.back().get());
        return placeholderText(CodePlaceholder::FieldIndex, addresses.size() - 1);
      });

  field->setEvaluationOption(evaluationOptionFor(code));
  field->postInDatabase(workingDrawing());
  field->setFieldCode(code, KxDbField::kFieldCode, committed.isEmpty() ? nullptr : &committed);
  field->evaluate();
  return std::move(field);
}
