/*
 * Draws a piece of SVG with values filled in and gives its pixels as an Image. drawSvg reads the
 * piece, lets addDefaults complete and check the values, fills them into it and into defs.svg,
 * wraps both in an svg element and has librsvg render that onto a cairo surface.
 */
#include "svg.h"

#include <librsvg/rsvg.h>

#include <cmath>
#include <fstream>
#include <memory>
#include <set>
#include <sstream>
#include <stdexcept>

namespace {

std::string contents(const std::string& path) {
  std::ifstream file(path, std::ios::binary);
  if (!file) throw std::runtime_error("can't read " + path);
  return {std::istreambuf_iterator<char>(file), {}};
}

// Words without a value are passed over, so the opening comment may hold prose too. A default may
// use the values given and those before it, and emplace keeps what the caller gave. A value the
// drawing doesn't declare is an error, which catches misspelt names.
void addDefaults(const std::string& drawing, Values& values) {
  std::set<std::string> known{"w", "h"};
  if (drawing.starts_with("<!--"))
    for (const std::string& word : words(std::string_view(drawing).substr(4, drawing.find("-->") - 4)))
      if (const auto [name, value] = option(word); !value.empty()) {
        known.insert(name);
        values.emplace(name, fill(value, values));
      }
  for (const auto& [name, value] : values)
    if (!known.contains(name)) throw std::runtime_error("the drawing has no '" + name + "'");
}

struct Release {
  void operator()(RsvgHandle* p) const { g_object_unref(p); }
  void operator()(cairo_surface_t* p) const { cairo_surface_destroy(p); }
  void operator()(cairo_t* p) const { cairo_destroy(p); }
};

}  // namespace

Image drawSvg(const std::string& folder, const std::string& name, Values values, double scale) {
  const std::string file = folder + "/" + name + ".svg";
  const std::string drawing = contents(file);
  addDefaults(drawing, values);
  const double w = std::stod(values.at("w")), h = std::stod(values.at("h"));
  // Whatever name defs.svg uses must be among this drawing's values, or fill throws.
  const std::string defs = fill(contents(folder + "/defs.svg"), values), body = fill(drawing, values);
  std::ostringstream svg;
  svg << R"(<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink")"
      << " width='" << w << "' height='" << h << "' viewBox='0 0 " << w << ' ' << h << "'>"
      << "<defs>" << defs << "</defs>" << body << "</svg>";
  const std::string source = svg.str();

  GError* error = nullptr;
  const auto* bytes = reinterpret_cast<const guint8*>(source.data());
  std::unique_ptr<RsvgHandle, Release> handle(rsvg_handle_new_from_data(bytes, source.size(), &error));
  const int width = int(std::lround(w * scale)), height = int(std::lround(h * scale));
  std::unique_ptr<cairo_surface_t, Release> surface(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height));
  std::unique_ptr<cairo_t, Release> cairo(cairo_create(surface.get()));
  const RsvgRectangle whole{0, 0, double(width), double(height)};
  // After a failed load the renderer isn't called, so `error` still tells about the load.
  if (!handle || !rsvg_handle_render_document(handle.get(), cairo.get(), &whole, &error)) {
    const std::string why = error ? error->message : "unknown reason";
    g_clear_error(&error);
    throw std::runtime_error(file + ": " + why);
  }
  // cairo may hold drawing back until a flush, so the bytes are read after it.
  cairo_surface_flush(surface.get());

  Image image(width, height);
  const unsigned char* data = cairo_image_surface_get_data(surface.get());
  const size_t stride = cairo_image_surface_get_stride(surface.get());
  for (int y = 0; y < height; ++y) {
    // A pixel is one 32-bit number with alpha on top, so the shifts work in either byte order. Its
    // colours are premultiplied and passed on so: half transparent white is about 0.5 in all four.
    const auto* in = reinterpret_cast<const uint32_t*>(data + y * stride);
    for (int x = 0; x < width; ++x, ++in)
      image.at(x, y) = {(*in >> 16 & 255) / 255.f, (*in >> 8 & 255) / 255.f, (*in & 255) / 255.f, (*in >> 24) / 255.f};
  }
  return image;
}
