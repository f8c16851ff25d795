#include <jpeglib.h>
#include <png.h>

#include <csetjmp>

#include "engine/data/files.h"
#include "engine/draw/texture.h"

namespace engine {

namespace {

constexpr int kLargest = 8192;  // wider ones fit no graphics card, and a damaged header may claim anything

void multiplyByAlpha(Pixels& pixels) {
    for (size_t i = 0; i < pixels.bytes.size(); i += 4) {
        uint8_t* p = &pixels.bytes[i];
        if (p[3] == 255) continue;
        for (int c = 0; c < 3; ++c) p[c] = uint8_t((p[c] * p[3] + 127) / 255);
    }
}

std::optional<Pixels> decodePng(std::string_view bytes) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_memory(&image, bytes.data(), bytes.size())) return std::nullopt;
    if (image.width > kLargest || image.height > kLargest) {
        png_image_free(&image);
        return std::nullopt;
    }
    image.format = PNG_FORMAT_RGBA;
    Pixels pixels(int(image.width), int(image.height));
    if (!png_image_finish_read(&image, /*background=*/nullptr, pixels.bytes.data(), /*row_stride=*/0,
                               /*colormap=*/nullptr))
        return std::nullopt;
    multiplyByAlpha(pixels);
    return pixels;
}

struct JpegErrors {
    jpeg_error_mgr manager;
    std::jmp_buf back;
};

/// Fills `pixels`, which lives outside: a damaged file leaves this function by a long jump.
bool readJpeg(std::string_view bytes, Pixels& pixels) {
    jpeg_decompress_struct file{};
    JpegErrors errors{};
    file.err = jpeg_std_error(&errors.manager);
    errors.manager.error_exit = [](j_common_ptr info) {
        std::longjmp(reinterpret_cast<JpegErrors*>(info->err)->back, 1);
    };
    errors.manager.output_message = [](j_common_ptr) {};
    if (setjmp(errors.back)) {
        jpeg_destroy_decompress(&file);
        return false;
    }
    jpeg_create_decompress(&file);
    jpeg_mem_src(&file, reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size());
    jpeg_read_header(&file, TRUE);
    const bool fits = file.image_width <= kLargest && file.image_height <= kLargest;
    if (fits) {
        file.out_color_space = JCS_EXT_RGBA;
        jpeg_start_decompress(&file);
        pixels = Pixels(int(file.output_width), int(file.output_height));
        while (file.output_scanline < file.output_height) {
            JSAMPROW row = pixels.at(0, int(file.output_scanline));
            jpeg_read_scanlines(&file, &row, 1);
        }
        jpeg_finish_decompress(&file);
    }
    jpeg_destroy_decompress(&file);
    return fits;
}

}

std::optional<Pixels> measurePng(const std::string& file) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_file(&image, file.c_str())) return std::nullopt;
    png_image_free(&image);
    if (image.width > kLargest || image.height > kLargest) return std::nullopt;
    Pixels empty;
    empty.width = int(image.width);
    empty.height = int(image.height);
    return empty;
}

std::optional<Pixels> decodePicture(std::string_view bytes) {
    if (bytes.starts_with("\x89PNG")) return decodePng(bytes);
    Pixels pixels;
    if (!bytes.starts_with("\xff\xd8") || !readJpeg(bytes, pixels)) return std::nullopt;
    return pixels;
}

std::string encodePng(const Pixels& pixels) {
    Pixels plain = pixels;  // files hold colours that are not multiplied
    for (size_t i = 0; i < plain.bytes.size(); i += 4) {
        uint8_t* p = &plain.bytes[i];
        if (p[3] == 255 || p[3] == 0) continue;
        for (int c = 0; c < 3; ++c) p[c] = uint8_t(std::min(255, (p[c] * 255 + p[3] / 2) / p[3]));
    }
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = uint32_t(plain.width);
    image.height = uint32_t(plain.height);
    image.format = PNG_FORMAT_RGBA;
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
    std::string bytes(size, '\0');
    if (!png_image_write_to_memory(&image, bytes.data(), &size, /*convert_to_8_bit=*/0, plain.bytes.data(),
                                   /*row_stride=*/0, /*colormap=*/nullptr))
        return "";
    bytes.resize(size);
    return bytes;
}

bool writePng(const std::string& path, const Pixels& pixels) {
    const std::string bytes = encodePng(pixels);
    return !bytes.empty() && files::write(path, bytes);
}

Pixels Pixels::scaledTo(int newWidth, int newHeight) const {
    if (newWidth == width && newHeight == height) return *this;
    Pixels result(newWidth, newHeight);
    if (width == 0 || height == 0) return result;
    for (int y = 0; y < newHeight; ++y) {
        const int top = y * height / newHeight, bottom = std::max(top + 1, (y + 1) * height / newHeight);
        for (int x = 0; x < newWidth; ++x) {
            const int left = x * width / newWidth, right = std::max(left + 1, (x + 1) * width / newWidth);
            int sum[4] = {};
            for (int v = top; v < bottom; ++v)
                for (int u = left; u < right; ++u)
                    for (int c = 0; c < 4; ++c) sum[c] += at(u, v)[c];
            const int count = (bottom - top) * (right - left);
            for (int c = 0; c < 4; ++c) result.at(x, y)[c] = uint8_t((sum[c] + count / 2) / count);
        }
    }
    return result;
}

}
