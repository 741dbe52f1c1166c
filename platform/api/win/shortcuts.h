/*
 * Declares the COM interfaces and IDs with which shortcuts to files and web pages are made, and a
 * call that makes a link object out of a target's address.
 */
#pragma once

#include "win/streams.h"

// Files that lead to other files and to web pages, and links that are copied.

class IShellLinkW : public IUnknown {
 public:
  virtual HRESULT SetPath(LPCWSTR path) = 0;
  virtual HRESULT SetDescription(LPCWSTR text) = 0;

 protected:
  // Neither public nor virtual, so that nobody deletes an object through this pointer; it is let
  // go with Release.
  ~IShellLinkW() = default;
};

class IUniformResourceLocatorW : public IUnknown {
 public:
  virtual HRESULT SetURL(LPCWSTR address, DWORD flags) = 0;

 protected:
  ~IUniformResourceLocatorW() = default;
};

// Adds no calls to those of IUnknown, so it serves to be held and to be asked for other
// interfaces.
class IHlink : public IUnknown {
 protected:
  ~IHlink() = default;
};

constexpr GUID CLSID_ShellLink{0x21401, 0, 0, {0xC0, 0, 0, 0, 0, 0, 0, 0x46}};
constexpr GUID CLSID_InternetShortcut{
    0xFBF23B40, 0xE3F0, 0x101B, {0x84, 0x88, 0x00, 0xAA, 0x00, 0x3E, 0x56, 0xF8}};
constexpr IID IID_IShellLinkW{0x214F9, 0, 0, {0xC0, 0, 0, 0, 0, 0, 0, 0x46}};
constexpr IID IID_IUniformResourceLocatorW{
    0xCABB0DA0, 0xDA57, 0x11CF, {0x99, 0x74, 0x00, 0x20, 0xAF, 0xD7, 0x97, 0x62}};
constexpr IID IID_IHlink{0x79EAC9C3, 0xBAF9, 0x11CE, {0x8C, 0x82, 0x00, 0xAA, 0x00, 0x4B, 0xA9, 0x0B}};

constexpr DWORD CLSCTX_INPROC_SERVER = 1;

// The location is a place inside the target.
HRESULT HlinkCreateFromString(LPCWSTR target, LPCWSTR location, LPCWSTR friendlyName, void* site,
                              DWORD siteData, IUnknown* outer, const IID& id, void** object);
