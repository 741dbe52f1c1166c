/*
 * Draws a slide from its own file or from a library into a device context. Both methods share one
 * template, which opens the file, runs the reader it is given and renders only what was read
 * whole; the stream closes itself on every way out.
 */
#include "slide/slide_service.h"

#include "slide/slide.h"
#include "slide/slide_render.h"
#include "slide/slide_stream.h"

namespace {

// The reader answers whether the slide was whole; a part of one is not drawn.
template <typename Reader>
bool draw(const wchar_t* path, HDC context, const RECT& rectangle, Reader read) {
  SlideRecordList records;
  double highX = 0, highY = 0;
  const SlideStream file = openSlideStream(path, L"rb");
  if (!file || !read(file.get(), highX, highY, records)) return false;
  return renderSlideToDC(context, rectangle, records, highX, highY);
}

}  // namespace

bool CSlide::drawFromLibrary(const wchar_t* libraryPath, const wchar_t* slideName, HDC context,
                             const RECT& rectangle) {
  // The lambda binds the slide's name, so that this reader is called just like readSlideFile.
  return draw(libraryPath, context, rectangle, [=](std::FILE* file, auto&... slide) {
    return readSlideFromLibrary(file, slideName, slide...);
  });
}

bool CSlide::drawFile(const wchar_t* path, HDC context, const RECT& rectangle) {
  return draw(path, context, rectangle, readSlideFile);
}

void installSlideService() { CVrSystem::instance()->vrNamedObjects()->add(L"CVrSlide", new CSlide); }
