#pragma once

#include <gtest/gtest.h>
#include <zip.h>

#include <map>
#include <string>

#include "platform/machine/files.h"

// Workbooks as other programs write them: texts by their names in an archive.
using Parts = std::map<std::string, std::string>;

inline Parts xlsx(const std::string& sheet, const std::string& texts = "") {
  return {{"xl/workbook.xml", "<w xmlns:r='r'><sheet name='A' r:id='a'/></w>"},
          {"xl/_rels/workbook.xml.rels",
           "<r><Relationship Id='a' Type='/worksheet' Target='/xl/a.xml'/>"
           "<Relationship Id='b' Type='/sharedStrings' Target='b.xml'/></r>"},
          {"xl/a.xml", "<s>" + sheet + "</s>"},
          {"xl/b.xml", "<sst>" + texts + "</sst>"}};
}

inline void pack(Files& files, const std::wstring& file, const Parts& parts) {
  files.replace(file, "");
  zip* archive = zip_open(files.real(file).c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr);
  ASSERT_TRUE(archive);
  for (const auto& [name, text] : parts)
    zip_file_add(archive, name.c_str(), zip_source_buffer(archive, text.data(), text.size(), 0), 0);
  ASSERT_EQ(zip_close(archive), 0);
}
