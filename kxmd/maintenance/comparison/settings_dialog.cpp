/*
 * Shows the styles of the compared sets in rows of combo boxes and writes them back on OK. The
 * layer boxes are filled before anything is selected in them, and each item carries its layer's
 * id, by which the choice is found again. The caller's settings change only in OnOK, which also
 * saves them to the drawing.
 */
#include "maintenance/comparison/settings_dialog.h"

#include <algorithm>

#include "afx/data_exchange.h"
#include "kxdb/database.h"
#include "kxdb/dependent_records.h"
#include "kxdb/layer.h"

namespace {
constexpr UINT kTemplate = 45040;
// Control ids run set by set: the first has 45041 to 45043, the second 45044 to 45046.
constexpr int kFirstBox = 45041, kBoxesOfSet = 3;
}  // namespace

COverlapSettingDlg::COverlapSettingDlg(OcmpSettings& settings, CWnd* parent)
    : CKxUiDialog(kTemplate, parent), settings_(settings) {}

void COverlapSettingDlg::DoDataExchange(CDataExchange* exchange) {
  CKxUiDialog::DoDataExchange(exchange);
  int id = kFirstBox;
  for (Boxes& boxes : boxes_) {
    DDX_Control(exchange, id, boxes.color);
    DDX_Control(exchange, id + 1, boxes.linetype);
    DDX_Control(exchange, id + 2, boxes.layer);
    id += kBoxesOfSet;
  }
}

void COverlapSettingDlg::fillLayers() {
  const KxDbObjectPointer<KxDbLayerTable> layers(settings_.database.symbolTableId(KxDbLayerTable::desc()));
  if (!layers) return;
  for (const KxDbObjectId& id : layers->recordIds()) {
    const KxDbObjectPointer<KxDbLayerTableRecord> layer(id);
    // Leaves out layers that depend on another drawing that isn't resolved.
    if (!layer || (kxdbIsDependent(*layer) && !kxdbIsResolved(*layer))) continue;
    for (Boxes& boxes : boxes_) boxes.layer.SetItemData(boxes.layer.AddString(layer->getName()), id.number());
  }
}

BOOL COverlapSettingDlg::OnInitDialog() {
  CKxUiDialog::OnInitDialog();
  fillLayers();
  for (std::size_t i = 0; i < kComparedSets; ++i) {
    Boxes& boxes = boxes_[i];
    const ComparedSetStyle& style = settings_.styles[i];
    boxes.color.SetCurSel(boxes.color.AddColorToMRU(style.color));
    const int linetype = boxes.linetype.FindItemByCargo(style.linetype);
    if (linetype >= 0) boxes.linetype.SetCurSel(linetype);
    // Falls back to the first item when the style's layer isn't in the list.
    int layer = 0;
    for (int item = 0; item < boxes.layer.GetCount(); ++item)
      if (boxes.layer.GetItemData(item) == style.layer.number()) layer = item;
    boxes.layer.SetCurSel(layer);
  }
  return TRUE;
}

void COverlapSettingDlg::OnOK() {
  for (std::size_t i = 0; i < kComparedSets; ++i) {
    Boxes& boxes = boxes_[i];
    ComparedSetStyle& style = settings_.styles[i];
    boxes.color.GetCurrentItemColor(style.color);
    style.linetype = boxes.linetype.GetItemCargo(boxes.linetype.GetCurSel());
    const int layer = boxes.layer.GetCurSel();
    // No selection gives a null id, which saveOcmpSettings passes over as invalid, so the usual
    // layer applies on the next load.
    style.layer = layer < 0 ? KxDbObjectId() : KxDbObjectId(boxes.layer.GetItemData(layer));
  }
  saveOcmpSettings(settings_);
  CKxUiDialog::OnOK();
}
