#pragma once

class CObject {
 public:
  CObject() = default;
  CObject(const CObject&) = delete;
  CObject& operator=(const CObject&) = delete;
  virtual ~CObject();
};

struct AFX_MSGMAP;

// The root of what takes messages and commands.
class CCmdTarget : public CObject {
 public:
  ~CCmdTarget() override;

 protected:
  static const AFX_MSGMAP* GetThisMessageMap();
  virtual const AFX_MSGMAP* GetMessageMap() const;
};
