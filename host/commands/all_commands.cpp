/*
 * Gathers the commands of the host in one object: each group, from drawings and views to sheet
 * sets, has a function that adds its commands to the object passed in. Nothing is kept here, so
 * the caller's object carries the whole result. A new group needs its header above and its call in
 * addCommands, or it is left out of what this function adds.
 */
#include "host/commands/all_commands.h"

#include "host/commands/attribute_commands.h"
#include "host/commands/block_commands.h"
#include "host/commands/curve_commands.h"
#include "host/commands/data_link_command.h"
#include "host/commands/dimension_commands.h"
#include "host/commands/drawing_commands.h"
#include "host/commands/external_references_command.h"
#include "host/commands/hyperlink_command.h"
#include "host/commands/layout_commands.h"
#include "host/commands/moving_commands.h"
#include "host/commands/named_object_command.h"
#include "host/commands/properties_command.h"
#include "host/commands/table_command.h"
#include "host/commands/view_commands.h"
#include "host/sheetset/sheet_sets.h"

void addCommands(Commands& commands) {
  addDrawingCommands(commands);
  addViewCommands(commands);
  addBlockCommands(commands);
  addAttributeCommands(commands);
  addLayoutCommands(commands);
  addPropertiesCommand(commands);
  addNamedObjectCommand(commands);
  addTableCommand(commands);
  addDataLinkCommand(commands);
  addExternalReferencesCommand(commands);
  addHyperlinkCommand(commands);
  addCurveCommands(commands);
  addMovingCommands(commands);
  addDimensionCommands(commands);
  addSheetSetCommand(commands);
}
