#pragma once

#include "view/vports/configurations.h"

// The -VPORTS command: a machine of prompts, each of which gives the next state.
class CVrCmdVportsModel {
 public:
  CVrCmdVportsModel();
  virtual ~CVrCmdVportsModel();
  CVrCmdVportsModel(const CVrCmdVportsModel&) = delete;
  CVrCmdVportsModel& operator=(const CVrCmdVportsModel&) = delete;

  void run();

 private:
  enum class State { End, Refresh, Main, Save, Restore, Delete, Join, ListSaved, ListAll, Two, Three };

  State next();
  State promptMainOption();
  State promptSave();
  State promptRestore();
  State promptDelete();
  State promptList(bool fromMainPrompt);
  State promptTwoArrangement();
  State promptThreeArrangement();
  State divide(int viewportCount, int arrangement);
  void makeSingleViewport();

  State joinViewports();
  bool pickViewport(bool dominant, int& number) const;
  bool join(KxDbObjectId dominant, KxDbObjectId other) const;

  KxDbDatabase* const database_;
  State state_ = State::Main;
  VportsConfigurationSet set_;
};
