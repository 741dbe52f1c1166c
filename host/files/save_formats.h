/*
 * Declares the table of save formats and the lookups by code that read it.
 */
#pragma once

#include <vector>

#include "kxcore/save_formats.h"

class SaveFormats : public KxApSaveFormats {
 public:
  void formats(KxArray<std::uint32_t>& codes) const override;
  KxString description(std::uint32_t code) const override;
  KxString extension(std::uint32_t code) const override;
  void setDefaultFormat(std::uint32_t code) override;

  struct Format {
    std::uint32_t code;
    std::wstring description;
    std::wstring extension;
  };
  /* Public and changeable, so entries can be added from outside; formats() gives their codes in
     this order. */
  std::vector<Format> all{{kOwn, L"KSTX 图形", L".dwg"}};

 private:
  const Format* find(std::uint32_t code) const;
};
