/** The one primitive: six vertices made from the vertex index, placed by uniforms alone. */
export const QUAD_VERTEX = `#version 300 es
precision highp float;
uniform vec2 u_canvasSize;
uniform vec2 u_center;
uniform vec2 u_size;
uniform float u_rotation;
uniform vec2 u_skew;
uniform float u_flipY;
uniform float u_sceneQuad;
uniform vec2 u_corners[4];
uniform mat3 u_projection;
out vec2 v_uv;

const vec2 CORNERS[4] = vec2[4](vec2(0, 0), vec2(1, 0), vec2(1, 1), vec2(0, 1));
const int PLACED_ORDER[6] = int[6](0, 1, 3, 3, 1, 2);
const int SCENE_ORDER[6] = int[6](0, 1, 2, 0, 2, 3);

void main() {
  if (u_sceneQuad > 0.5) {
    int corner = SCENE_ORDER[gl_VertexID];
    gl_Position = vec4((u_projection * vec3(u_corners[corner], 1.0)).xy, 0.0, 1.0);
    v_uv = CORNERS[corner];
    return;
  }
  vec2 uv = CORNERS[PLACED_ORDER[gl_VertexID]];
  vec2 local = (uv - 0.5) * u_size;
  float across = u_rotation + u_skew.y;
  float down = u_rotation - u_skew.x;
  // A driver's cosine of 0 need not be exactly 1, and an unturned copy must be exact.
  vec2 xAxis = across == 0.0 ? vec2(1, 0) : vec2(cos(across), sin(across));
  vec2 yAxis = down == 0.0 ? vec2(0, 1) : vec2(-sin(down), cos(down));
  vec2 place = (u_center + local.x * xAxis + local.y * yAxis) / u_canvasSize;
  gl_Position = vec4(place.x * 2.0 - 1.0, 1.0 - place.y * 2.0, 0.0, 1.0);
  v_uv = vec2(uv.x, mix(uv.y, 1.0 - uv.y, u_flipY));
}
`

/** What every built-in fragment shader over the quad begins with. */
export const FRAGMENT_HEAD = `#version 300 es
precision highp float;
precision highp int;
in vec2 v_uv;
out vec4 outColor;
`

/**
 * An offset of 0.25 with a scale of 0.5 samples the middle half of the texture. It reads v_uv, so
 * it has to follow FRAGMENT_HEAD, and a shader that includes it must not declare u_texture again.
 */
export const WINDOWED_SOURCE = `
uniform sampler2D u_texture;
uniform vec2 u_uvOffset;
uniform vec2 u_uvScale;

vec4 windowedSource() {
  return texture(u_texture, u_uvOffset + v_uv * u_uvScale);
}
`

/**
 * Takes just the alpha of the mask, which stretches over the whole quad. With u_maskFlipY at 1,
 * row 0.2 reads row 0.8, independently of any flip of the picture.
 */
export const MASK_ALPHA = `
uniform sampler2D u_mask;
uniform float u_maskFlipY;

float maskAlpha() {
  return texture(u_mask, vec2(v_uv.x, mix(v_uv.y, 1.0 - v_uv.y, u_maskFlipY))).a;
}
`

/**
 * Opacity scales all four channels, as premultiplied colour requires: at 0.5 an opaque white pixel
 * becomes 0.5 throughout. The tint acts on alpha as well.
 */
export const QUAD_FRAGMENT = `${FRAGMENT_HEAD}${WINDOWED_SOURCE}
uniform float u_opacity;
uniform vec4 u_tint;

void main() {
  outColor = windowedSource() * u_opacity * u_tint;
}
`

/**
 * The window applies to the picture alone: showing its middle half still lays the full mask over
 * the quad.
 */
export const MASK_FRAGMENT = `${FRAGMENT_HEAD}${WINDOWED_SOURCE}${MASK_ALPHA}
uniform float u_opacity;

void main() {
  outColor = windowedSource() * u_opacity * maskAlpha();
}
`
