#include "tools/benchmarks/bare_batch.h"

#include <GLES3/gl3.h>

#include <cstddef>

namespace {

constexpr const char* kVertexShader = R"(#version 300 es
layout(location = 0) in vec2 place;
layout(location = 1) in vec2 pixel;
layout(location = 2) in vec4 color;
uniform vec2 scale;
out vec2 at;
out vec4 ink;
void main() {
  gl_Position = vec4(place * scale - 1.0, 0.0, 1.0);
  at = pixel / 32768.0;
  ink = color;
}
)";
constexpr const char* kFragmentShader = R"(#version 300 es
precision highp float;
uniform sampler2D page;
in vec2 at;
in vec4 ink;
out vec4 result;
void main() { result = texture(page, at) * ink; }
)";

}  // namespace

BareBatch::BareBatch() {
  program = glCreateProgram();
  for (const auto& [kind, source] : {std::pair{GL_VERTEX_SHADER, kVertexShader}, {GL_FRAGMENT_SHADER, kFragmentShader}}) {
    const GLuint shader = glCreateShader(kind);
    glShaderSource(shader, 1, &source, nullptr);
    glCompileShader(shader);
    glAttachShader(program, shader);
  }
  glLinkProgram(program);
  glGenTextures(1, &texture);
  glBindTexture(GL_TEXTURE_2D, texture);
  glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA8, Atlas::kPage, Atlas::kPage);
  const std::vector<uint32_t> pixels(size_t{Atlas::kPage} * Atlas::kPage, 0x80808080);
  glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, Atlas::kPage, Atlas::kPage, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
  for (const GLenum filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER}) glTexParameteri(GL_TEXTURE_2D, filter, GL_LINEAR);

  glGenVertexArrays(1, &array);
  glBindVertexArray(array);
  glGenBuffers(1, &vertices);
  glGenBuffers(1, &indices);
  glBindBuffer(GL_ARRAY_BUFFER, vertices);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices);
  const auto field = [](GLuint place, GLint count, GLenum kind, GLboolean share, size_t at) {
    glEnableVertexAttribArray(place);
    glVertexAttribPointer(place, count, kind, share, sizeof(Vertex), reinterpret_cast<const void*>(at));
  };
  field(0, 2, GL_FLOAT, GL_FALSE, offsetof(Vertex, x));
  field(1, 2, GL_UNSIGNED_SHORT, GL_FALSE, offsetof(Vertex, u));
  field(2, 4, GL_UNSIGNED_BYTE, GL_TRUE, offsetof(Vertex, red));
}

void BareBatch::draw(const Canvas& canvas, Size visible, int width, int height) const {
  const auto send = [](GLenum kind, const auto& list) {
    glBufferData(kind, static_cast<GLsizeiptr>(list.size() * sizeof list[0]), list.data(), GL_STREAM_DRAW);
  };
  glUseProgram(program);
  glUniform2f(glGetUniformLocation(program, "scale"), 2 / visible.width, 2 / visible.height);
  glBindTexture(GL_TEXTURE_2D, texture);
  glBindVertexArray(array);
  glBindBuffer(GL_ARRAY_BUFFER, vertices);
  send(GL_ARRAY_BUFFER, canvas.vertices());
  send(GL_ELEMENT_ARRAY_BUFFER, canvas.indices());
  glViewport(0, 0, width, height);
  glClear(GL_COLOR_BUFFER_BIT);
  glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(canvas.indices().size()), GL_UNSIGNED_INT, nullptr);
}
