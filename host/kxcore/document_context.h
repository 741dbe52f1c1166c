/*
 * Gathers the state of one context: named values, grip selection, typed input and links to its
 * views. DocContext hands out pointers to its own members, so these are valid only as long as it
 * lives. The views belong to others and are null until somebody sets them.
 */
#pragma once

#include <map>
#include <string>

#include "host/kxcore/choice.h"
#include "host/kxcore/input_history.h"
#include "host/kxcore/input_state.h"
#include "kxcore/documents.h"

/* Ids, texts and reals have a map each, so one name can hold a value of every kind at once. Names
   are told apart by case, and setting a name again overwrites its value. */
class NamedData : public CVrNamedData {
 public:
  bool getObjectId(const wchar_t* name, KxDbObjectId& id) const override;
  void setObjectId(const wchar_t* name, const KxDbObjectId& id) override { ids_[name] = id; }
  /* Neither argument may be null, since a string is made from each. */
  void setText(const wchar_t* name, const wchar_t* value) override { texts[name] = value; }

  bool getReal(const wchar_t* name, double& value) const override;
  void setReal(const wchar_t* name, double value) override { reals[name] = value; }

  std::map<std::wstring, std::wstring> texts;
  std::map<std::wstring, double> reals;

 private:
  std::map<std::wstring, KxDbObjectId> ids_;
};

class DocContext : public CVrDocContext {
 public:
  explicit DocContext(CVrScriptRunner& scripts) : scripts_(scripts) {}

  CVrNamedData* namedData() override { return &data_; }
  std::map<std::wstring, std::wstring>& namedTexts() { return data_.texts; }
  CVrScriptRunner* scriptRunner() override { return &scripts_; }
  CVrInputCenter* drawingView(bool) override { return viewPart; }
  CVrInputObject* inputObject() override { return &input_; }
  CVrSecondaryView* secondaryView() override { return secondPart; }
  bool isInWorkingSet(KxDbObjectId id) const override;
  bool isGripEditing() const override { return gripEditing; }
  CVrGripSelection* gripSelection() override { return &choice; }
  CVrInputHistory* inputHistory() override { return &typed; }
  CVrCommandLine* commandLineOf() override;
  CVrCommandRepeater* commandRepeaterOf() override;
  bool forceCommandLine() const override { return forceCommandLine_; }
  void setForceCommandLine(bool force) override { forceCommandLine_ = force; }

  CVrInputCenter* viewPart = nullptr;
  CVrSecondaryView* secondPart = nullptr;
  bool gripEditing = false;
  /* Has to be declared after gripEditing, which it is made from, because members are initialized
     in the order of their declaration. */
  Choice choice{gripEditing};
  InputHistory typed;

 private:
  /* Held by reference, so the runner has to outlive the context. */
  CVrScriptRunner& scripts_;
  NamedData data_;
  bool forceCommandLine_ = false;
  InputObject input_;
};
