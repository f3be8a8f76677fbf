import { FRAGMENT_HEAD } from './quad-sources.ts'

export const ALPHA_MERGE_FRAGMENT = `${FRAGMENT_HEAD}
uniform sampler2D u_texture;
uniform sampler2D u_alpha;

void main() {
  float alpha = texture(u_alpha, v_uv).r;
  outColor = vec4(texture(u_texture, v_uv).rgb * alpha, alpha);
}
`

/**
 * BT.709 in limited range, 16-bit fixed point; a texel of the target holds four bytes of NV12. Luma
 * is made of whole numbers that floats hold exactly, which a renderer in software does much faster.
 */
export const NV12_FRAGMENT = `${FRAGMENT_HEAD}
uniform highp sampler2D u_texture;
uniform int u_height;

vec3 pixelAt(int x, int row) {
  return texelFetch(u_texture, ivec2(x, u_height - 1 - row), 0).rgb;
}

vec3 wholeOf(vec3 colour) {
  return floor(colour * 255.0 + 0.5);
}

vec4 lumaFrom(int x, int row) {
  mat4x3 pixels = mat4x3(
    wholeOf(pixelAt(x, row)),
    wholeOf(pixelAt(x + 1, row)),
    wholeOf(pixelAt(x + 2, row)),
    wholeOf(pixelAt(x + 3, row))
  );
  return floor((vec3(11966, 40254, 4064) * pixels + 1081344.0) / 65536.0);
}

ivec2 chromaAt(int x, int row) {
  vec3 sum =
    pixelAt(x, row) + pixelAt(x + 1, row) + pixelAt(x, row + 1) + pixelAt(x + 1, row + 1);
  ivec3 p = ivec3(wholeOf(sum));
  int middle = (128 << 18) + (1 << 17);
  return ivec2(
    middle - 6596 * p.r - 22188 * p.g + 28784 * p.b,
    middle + 28784 * p.r - 26145 * p.g - 2639 * p.b
  ) >> 18;
}

void main() {
  int x = 4 * int(gl_FragCoord.x);
  int row = int(gl_FragCoord.y);
  int chromaRow = 2 * (row - u_height);
  vec4 bytes = row < u_height
    ? lumaFrom(x, row)
    : vec4(chromaAt(x, chromaRow), chromaAt(x + 2, chromaRow));
  outColor = bytes / 255.0;
}
`
