/*
 * Saves the map as a PNG file at twice the size of its last drawing. GetSvg delivers the drawing,
 * librsvg renders it on a cairo surface, and the PNG is gathered in memory before it goes to the
 * file.
 */
#include "API_File.h"
#include "GSV_ViewCtrlImpl.h"
#include "SDI_ImgImage.h"

#include <librsvg/rsvg.h>

namespace GSV {

bool GeospatialViewCtrlC::SavePicture(const std::filesystem::path& file, SDI::ImgImageC& record)
{
    constexpr int detail = 2;
    const int width = static_cast<int>(m_pImpl->m_drawn.GetWidth());
    const int height = static_cast<int>(m_pImpl->m_drawn.GetHeight());
    const std::string svg = GetSvg(width, height);
    // GetSvg allows at most 4000 pixels a side, so the doubled size, 8000, still fits an unsigned
    // short. The record has its size even if a later step fails.
    record.SetWidth(static_cast<unsigned short>(width * detail));
    record.SetHeight(static_cast<unsigned short>(height * detail));

    const std::unique_ptr<RsvgHandle, decltype(&g_object_unref)> drawing(
        rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(svg.data()), svg.size(), nullptr), g_object_unref);
    if (drawing == nullptr) {
        return false;
    }
    const std::unique_ptr<cairo_surface_t, decltype(&cairo_surface_destroy)> surface(
        cairo_image_surface_create(CAIRO_FORMAT_RGB24, record.GetWidth(), record.GetHeight()), cairo_surface_destroy);
    const std::unique_ptr<cairo_t, decltype(&cairo_destroy)> context(cairo_create(surface.get()), cairo_destroy);
    // A new surface of this format is black, which would show wherever the drawing paints nothing.
    cairo_set_source_rgb(context.get(), 1.0, 1.0, 1.0);
    cairo_paint(context.get());
    const RsvgRectangle whole{0.0, 0.0, double(record.GetWidth()), double(record.GetHeight())};
    std::string picture;
    const auto append = [](void* bytes, const unsigned char* data, unsigned size) {
        static_cast<std::string*>(bytes)->append(reinterpret_cast<const char*>(data), size);
        return CAIRO_STATUS_SUCCESS;
    };
    // Each step runs only if the one before succeeded, so no file is written after a failed
    // rendering.
    return rsvg_handle_render_document(drawing.get(), context.get(), &whole, nullptr) != 0 &&
           cairo_surface_write_to_png_stream(surface.get(), append, &picture) == CAIRO_STATUS_SUCCESS &&
           API::WriteWholeFile(StringC(file.string()), picture);
}

}  // namespace GSV
