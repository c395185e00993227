// Pictures by OpenGL.
#include <GLES3/gl3.h>
#include <fmt/format.h>

#include <algorithm>
#include <cstddef>
#include <stdexcept>
#include <utility>

#include "engine/draw/filler.h"

namespace {
constexpr const char* kVertexShader = R"(#version 300 es
layout(location = 0) in vec2 place;
layout(location = 1) in vec2 pixel;
layout(location = 2) in vec4 color;
layout(location = 3) in float look;
uniform vec2 scale, moved;
uniform float lines;
out vec3 at;
out vec4 ink;
void main() {
  vec2 there = (int(look + 0.5) & 8) != 0 ? place + moved : place;
  gl_Position = vec4(there * scale - 1.0, 0.0, 1.0);
  at = vec3(pixel / vec2(32768.0, 16.0 * lines), look);
  ink = color;
}
)";

// The sampler's precision is said, too: a driver that draws by the processor rounds each colour otherwise, which takes longer.
constexpr const char* kFragmentShader = R"(#version 300 es
precision highp float;
uniform highp sampler2D page;
in vec3 at;
in vec4 ink;
out vec4 result;
void main() { result = texture(page, at.xy) * ink; }
)";

// For stencils, and for what is grey, sharp or of several kinds: too slow for all the rest where the processor does the drawing.
constexpr const char* kLookShader = R"(#version 300 es
precision highp float;
uniform highp sampler2D page, small;
uniform float threshold;
in vec3 at;
in vec4 ink;
out vec4 result;
void main() {
  int look = int(at.z + 0.5);
  vec2 size = vec2(textureSize(page, 0)), pixel = (look & 2) != 0 ? (floor(at.xy * size) + 0.5) / size : at.xy;
  result = ((look & 4) != 0 ? texture(small, at.xy) : texture(page, pixel)) * ink;
  if ((look & 1) != 0) result.rgb = vec3(dot(result.rgb, vec3(0.299, 0.587, 0.114)));
  if (result.a <= threshold) discard;
}
)";

GLuint shader(GLenum kind, const char* source) {
  const GLuint made = glCreateShader(kind);
  glShaderSource(made, 1, &source, nullptr);
  glCompileShader(made);
  GLint good = 0;
  glGetShaderiv(made, GL_COMPILE_STATUS, &good);
  if (good) return made;
  char text[1024] = {};
  glGetShaderInfoLog(made, sizeof text, nullptr, text);
  throw std::runtime_error(fmt::format("the graphics driver refuses the shader: {}", text));
}

struct Program {
  GLuint name = 0;
  GLint scale = 0, moved = 0, threshold = 0, lines = 0;
  int height = 0;                                          // of the page that it draws from

  void make(const char* fragmentShader) {
    name = glCreateProgram();
    for (const GLuint part : {shader(GL_VERTEX_SHADER, kVertexShader), shader(GL_FRAGMENT_SHADER, fragmentShader)}) {
      glAttachShader(name, part);
      glDeleteShader(part);
    }
    glLinkProgram(name);
    scale = glGetUniformLocation(name, "scale");
    moved = glGetUniformLocation(name, "moved");
    threshold = glGetUniformLocation(name, "threshold");
    lines = glGetUniformLocation(name, "lines");
    use(Atlas::kPage);
    glUniform1i(glGetUniformLocation(name, "page"), 0);
    glUniform1i(glGetUniformLocation(name, "small"), 1);
  }
  void show(const Drawing& drawing) const {
    const Size &visible = drawing.visible, &pixels = drawing.pixels;
    glUseProgram(name);
    glUniform2f(scale, 2 / visible.width, 2 / visible.height);
    glUniform2f(moved, static_cast<float>(drawing.right) * visible.width / pixels.width,
                static_cast<float>(drawing.up) * visible.height / pixels.height);
  }
  void use(int pageHeight) {
    glUseProgram(name);
    if (std::exchange(height, pageHeight) != pageHeight) glUniform1f(lines, static_cast<float>(pageHeight));
  }
};

// A page of the atlas on the card, as it is and in half its size. Each is a texture of its own, for one more layer of a common one would
// mean to copy all others.
struct Page {
  struct Texture {
    int width, height;
    GLuint name = 0;

    void bind(GLenum unit = GL_TEXTURE0) const {
      glActiveTexture(unit);
      glBindTexture(GL_TEXTURE_2D, name);
    }
    void make() {
      glGenTextures(1, &name);
      bind();
      glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA8, width, height);
      for (const GLenum filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER}) glTexParameteri(GL_TEXTURE_2D, filter, GL_LINEAR);
      for (const GLenum wrap : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T}) glTexParameteri(GL_TEXTURE_2D, wrap, GL_CLAMP_TO_EDGE);
    }
    void send(int x, int y, const Pixels& pixels) const {
      bind();
      glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, pixels.width, pixels.height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.rgba.data());
    }
  };
  Texture whole{Atlas::kPage, Atlas::kPage}, half{Atlas::kPage / 2, Atlas::kPage / 2};

  Page(int height, bool onlyLetters) {                     // these are made in the size that they are drawn in
    whole.height = height;
    whole.make();
    if (!onlyLetters) half.make();
  }
  void grow(int height) {                                  // leaves no frame bound to be read
    const Texture old = std::exchange(whole, {Atlas::kPage, height});
    whole.make();
    GLuint frame = 0;
    glGenFramebuffers(1, &frame);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, frame);
    glFramebufferTexture2D(GL_READ_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, old.name, 0);
    glCopyTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, 0, 0, old.width, old.height);
    glDeleteFramebuffers(1, &frame);
    glDeleteTextures(1, &old.name);
  }
  void drop() const {
    glDeleteTextures(1, &whole.name);
    glDeleteTextures(1, &half.name);
  }
  void send(const AtlasSpot& spot, const Pixels& pixels) const {
    whole.send(spot.x, spot.y, pixels);
    if (half.name) half.send(spot.x / 2, spot.y / 2, halved(pixels));
  }
};

// A place for the triangles of one drawing. It is kept, since new memory for each drawing costs more than what is written into it.
struct Triangles {
  struct Buffer {
    GLenum kind;
    GLuint name = 0;
    size_t room = 0;

    void send(const void* data, size_t size, const void* more = nullptr, size_t moreSize = 0) {
      if (size + moreSize > room) {
        room = (size + moreSize) * 3 / 2;
        glBufferData(kind, static_cast<GLsizeiptr>(room), nullptr, GL_DYNAMIC_DRAW);
      }
      if (size) glBufferSubData(kind, 0, static_cast<GLsizeiptr>(size), data);
      if (moreSize) glBufferSubData(kind, static_cast<GLintptr>(size), static_cast<GLsizeiptr>(moreSize), more);
    }
  };
  GLuint array = 0;
  Buffer vertices{GL_ARRAY_BUFFER}, indices{GL_ELEMENT_ARRAY_BUFFER};

  void make() {
    glGenVertexArrays(1, &array);
    glBindVertexArray(array);
    for (Buffer* buffer : {&vertices, &indices}) {
      glGenBuffers(1, &buffer->name);
      glBindBuffer(buffer->kind, buffer->name);
    }
    const auto field = [](GLuint place, GLint count, GLenum kind, GLboolean whole, size_t at) {
      glEnableVertexAttribArray(place);
      glVertexAttribPointer(place, count, kind, whole, sizeof(Vertex), reinterpret_cast<const void*>(at));
    };
    field(0, 2, GL_FLOAT, GL_FALSE, offsetof(Vertex, x));
    field(1, 2, GL_UNSIGNED_SHORT, GL_FALSE, offsetof(Vertex, u));
    field(2, 4, GL_UNSIGNED_BYTE, GL_TRUE, offsetof(Vertex, red));
    field(3, 1, GL_UNSIGNED_SHORT, GL_FALSE, offsetof(Vertex, look));
  }
  void bind() const {
    glBindVertexArray(array);
    glBindBuffer(GL_ARRAY_BUFFER, vertices.name);
  }
  void drop() const {
    glDeleteBuffers(1, &vertices.name);
    glDeleteBuffers(1, &indices.name);
    glDeleteVertexArrays(1, &array);
  }
};

// A picture in memory.
class Memory : public Filler::Target {
 public:
  Memory(int width, int height) : pixels{width, height, {}} {
    const auto store = [&](GLenum kind, GLenum place) {
      GLuint made = 0;
      glGenRenderbuffers(1, &made);
      glBindRenderbuffer(GL_RENDERBUFFER, made);
      glRenderbufferStorage(GL_RENDERBUFFER, kind, width, height);
      glFramebufferRenderbuffer(GL_FRAMEBUFFER, place, GL_RENDERBUFFER, made);
      return made;
    };
    glGenFramebuffers(1, &frame);
    glBindFramebuffer(GL_FRAMEBUFFER, frame);
    colors = store(GL_RGBA8, GL_COLOR_ATTACHMENT0);
    depth = store(GL_DEPTH24_STENCIL8, GL_DEPTH_STENCIL_ATTACHMENT);
  }
  Memory(const Memory&) = delete;
  ~Memory() override {
    glDeleteFramebuffers(1, &frame);
    glDeleteRenderbuffers(1, &colors);
    glDeleteRenderbuffers(1, &depth);
  }
  const Pixels& read() override {
    const int width = pixels.width, height = pixels.height;
    pixels.rgba.resize(static_cast<size_t>(width) * static_cast<size_t>(height));
    glBindFramebuffer(GL_FRAMEBUFFER, frame);
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.rgba.data());
    for (int low = height - 1, high = 0; high < low; ++high, --low)
      std::swap_ranges(pixels.rgba.begin() + high * width, pixels.rgba.begin() + (high + 1) * width, pixels.rgba.begin() + low * width);
    return pixels;
  }
  GLuint frame = 0;

 private:
  GLuint colors = 0, depth = 0;
  Pixels pixels;
};

class CardFiller : public Filler {
 public:
  CardFiller() {
    plain.make(kFragmentShader);
    looks.make(kLookShader);
    for (Triangles& each : triangles) each.make();
  }
  CardFiller(const CardFiller&) = delete;
  ~CardFiller() override {
    for (const Page& each : pages) each.drop();
    for (const Triangles& each : triangles) each.drop();
    for (const Program* each : {&plain, &looks}) glDeleteProgram(each->name);
  }

  void fitPages() override {
    const auto wanted = static_cast<size_t>(atlas().pages());
    for (; pages.size() > wanted; pages.pop_back()) pages.back().drop();
    for (size_t i = 0; i < wanted; ++i) {
      const int height = atlas().height(static_cast<int>(i));
      if (i == pages.size()) pages.emplace_back(height, i == atlas().white().page);
      if (pages[i].whole.height != height) pages[i].grow(height);
    }
  }
  void send(const AtlasSpot& spot, std::vector<uint32_t> pixels) override {
    pages[spot.page].send(spot, {spot.width, spot.height, std::move(pixels)});
  }
  std::unique_ptr<Target> target(int width, int height) override { return std::make_unique<Memory>(width, height); }

  int draw(const Drawing& drawing, Target* into) override {
    const GLuint frame = into ? static_cast<Memory*>(into)->frame : 0;
    calls = 0;
    glBindFramebuffer(GL_FRAMEBUFFER, frame);
    sendTriangles(drawing);
    glViewport(0, 0, static_cast<GLsizei>(drawing.pixels.width), static_cast<GLsizei>(drawing.pixels.height));
    glColorMask(true, true, true, true);
    glDisable(GL_STENCIL_TEST);
    glEnable(GL_SCISSOR_TEST);
    glClearColor(0, 0, 0, frame ? 0.0f : 1.0f);
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    plain.show(drawing);
    looks.show(drawing);
    const GLbitfield masks = drawing.hasMasks ? GL_STENCIL_BUFFER_BIT : 0;
    for (const auto& [part, hasGround, steps] : drawing.parts) {
      glScissor(static_cast<GLint>(part.x), static_cast<GLint>(part.y), static_cast<GLsizei>(part.width), static_cast<GLsizei>(part.height));
      if (const GLbitfield cleared = hasGround ? masks : masks | GL_COLOR_BUFFER_BIT) glClear(cleared);
      draw(steps);
    }
    glDisable(GL_SCISSOR_TEST);
    return calls;
  }

 private:
  static const void* offset(size_t index) { return reinterpret_cast<const void*>(index * sizeof(uint32_t)); }

  // A mask raises the stencil by one where its content may show; what is drawn inside asks for that height.
  void beginStencil(int level, const Canvas::Batch& batch) {
    glColorMask(false, false, false, false);
    if (batch.inverted) {
      fill(level, GL_INCR);
      glStencilFunc(GL_EQUAL, level + 1, 0xff);
      glStencilOp(GL_KEEP, GL_KEEP, GL_DECR);
    } else {
      glStencilFunc(GL_EQUAL, level, 0xff);
      glStencilOp(GL_KEEP, GL_KEEP, GL_INCR);
    }
  }
  void beginContent(int level) {
    glColorMask(true, true, true, true);
    glStencilFunc(GL_EQUAL, level, 0xff);
    glStencilOp(GL_KEEP, GL_KEEP, GL_KEEP);
  }
  void fill(int level, GLenum change) {                    // the whole part, where the stencil has this height
    glStencilFunc(GL_EQUAL, level, 0xff);
    glStencilOp(GL_KEEP, GL_KEEP, change);
    glUseProgram(plain.name);
    glDrawElements(GL_TRIANGLES, 6, GL_UNSIGNED_INT, offset(box));
    ++calls;
  }

  void sendTriangles(const Drawing& drawing) {
    const auto& points = drawing.corners;
    const auto after = static_cast<uint32_t>(points.size());
    const Size& visible = drawing.visible;
    const Vertex corners[] = {{0, 0}, {visible.width, 0}, {visible.width, visible.height}, {0, visible.height}};
    const uint32_t around[] = {after, after + 1, after + 2, after, after + 2, after + 3};
    box = drawing.indices.size();
    turn = (turn + 1) % std::size(triangles);
    Triangles& next = triangles[turn];
    next.bind();
    next.vertices.send(points.data(), points.size() * sizeof(Vertex), corners, sizeof corners);
    next.indices.send(drawing.indices.data(), box * sizeof(uint32_t), around, sizeof around);
  }

  void begin(const Canvas::Batch& batch, int& level) {
    using enum Canvas::Batch::Kind;
    if (batch.kind == Stencil) {
      glEnable(GL_STENCIL_TEST);
      beginStencil(level, batch);
    } else if (batch.kind == Content) {
      beginContent(++level);
    } else if (batch.kind == EndMask) {
      glColorMask(false, false, false, false);
      fill(level, GL_DECR);
      beginContent(--level);
      if (level == 0) glDisable(GL_STENCIL_TEST);
    }
  }

  void draw(const std::vector<Drawing::Step>& steps) {
    int level = 0;
    float threshold = -1;                                  // of a stencil whose pixels are tested
    for (const Drawing::Step& step : steps) {
      if (step.batch) {
        begin(*step.batch, level);
        threshold = step.batch->kind == Canvas::Batch::Kind::Stencil && step.batch->threshold < 1 ? step.batch->threshold : -1;
      }
      if (!step.count) continue;
      const Page& page = pages[step.page];
      const int look = step.look & ~Canvas::kMoved;
      if (threshold >= 0 || (look != 0 && look != Canvas::kSmall)) {
        looks.use(page.whole.height);
        glUniform1f(looks.threshold, threshold);
        page.half.bind(GL_TEXTURE1);
        page.whole.bind();
      } else {
        plain.use(page.whole.height);
        (look == 0 ? page.whole : page.half).bind();
      }
      glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(step.count), GL_UNSIGNED_INT, offset(step.first));
      ++calls;
    }
  }

  Program plain, looks;
  std::vector<Page> pages;
  Triangles triangles[3];                                  // the card may still read those of the last drawings
  size_t turn = 0, box = 0;                                // box: where the indices of one around all stand, for masks
  int calls = 0;
};
}  // namespace

std::unique_ptr<Filler> cardFiller() { return std::make_unique<CardFiller>(); }
