#include "access/used_automation.h"
#include "platform/ole/counted.h"
#include "tests/support/host_test.h"

namespace {

// Tells of three properties: a plain one, one that is hidden and one that can't be browsed.
class Properties final : public Counted<IDispatch, ITypeInfo> {
 public:
  HRESULT QueryInterface(const IID& id, void** object) override {
    return IsEqualGUID(id, IID_IDispatch) ? giveInterface<IDispatch>(*this, object) : E_NOINTERFACE;
  }
  unsigned long AddRef() override { return Counted::AddRef(); }
  unsigned long Release() override { return Counted::Release(); }

  HRESULT GetTypeInfo(UINT, DWORD, ITypeInfo** information) override {
    // The caller gets a reference of its own to release, although the type information is the
    // object itself.
    AddRef();
    *information = this;
    return S_OK;
  }
  HRESULT GetIDsOfNames(LPCWSTR, DWORD, DISPID*) override { return E_FAIL; }
  HRESULT Invoke(DISPID, DWORD, WORD, const DISPPARAMS*, VARIANT*) override { return E_FAIL; }

  HRESULT GetTypeAttr(TYPEATTR* attributes) override {
    attributes->cFuncs = 3;
    return S_OK;
  }
  HRESULT GetFuncDesc(UINT index, FUNCDESC* description) override {
    // The index goes straight into this array, so its length has to agree with the cFuncs that
    // GetTypeAttr reports.
    constexpr WORD kFlags[] = {0, FUNCFLAG_FHIDDEN, FUNCFLAG_FNONBROWSABLE};
    *description = {static_cast<DISPID>(index), INVOKE_PROPERTYGET, kFlags[index]};
    return S_OK;
  }
  HRESULT GetDocumentation(DISPID member, BSTR* name) override {
    *name = SysAllocString(std::to_wstring(member).c_str());
    return S_OK;
  }
};

using Automation = HostTest;

TEST_F(Automation, TellsOfHiddenPropertiesOnlyWhereTheyAreWanted) {
  auto* object = new Properties;
  const auto visited = [&](HiddenProperties hidden) {
    std::wstring names;
    visitProperties(static_cast<IDispatch*>(object), hidden,
                    [&](IDispatch&, DISPID, const KxString& name) { names += name.view(); });
    return names;
  };
  EXPECT_EQ(visited(HiddenProperties::Skip), L"0");
  EXPECT_EQ(visited(HiddenProperties::Visit), L"012");
  // Gives up the reference held since the object was made, after both visits are done with it.
  object->Release();
}

}  // namespace
