import { FRAGMENT_HEAD } from './quad-sources.ts'

export const ALPHA_MERGE_FRAGMENT = `${FRAGMENT_HEAD}
uniform sampler2D u_texture;
uniform sampler2D u_alpha;

void main() {
  float alpha = texture(u_alpha, v_uv).r;
  outColor = vec4(texture(u_texture, v_uv).rgb * alpha, alpha);
}
`

/** BT.709 in limited range, 16-bit fixed point; a texel of the target holds four bytes of NV12. */
export const NV12_FRAGMENT = `${FRAGMENT_HEAD}
uniform highp sampler2D u_texture;
uniform int u_width;
uniform int u_height;

ivec3 pixelAt(int x, int row) {
  ivec2 texel = ivec2(min(x, u_width - 1), u_height - 1 - row);
  return ivec3(texelFetch(u_texture, texel, 0).rgb * 255.0 + 0.5);
}

int lumaAt(int x, int row) {
  ivec3 p = pixelAt(x, row);
  return ((16 << 16) + 11966 * p.r + 40254 * p.g + 4064 * p.b + 32768) >> 16;
}

ivec2 chromaAt(int column, int chromaRow) {
  int x = 2 * min(column, u_width / 2 - 1);
  int row = 2 * chromaRow;
  ivec3 p = pixelAt(x, row) + pixelAt(x + 1, row) + pixelAt(x, row + 1) + pixelAt(x + 1, row + 1);
  int middle = (128 << 18) + (1 << 17);
  return ivec2(
    middle - 6596 * p.r - 22188 * p.g + 28784 * p.b,
    middle + 28784 * p.r - 26145 * p.g - 2639 * p.b
  ) >> 18;
}

void main() {
  int column = int(gl_FragCoord.x);
  int row = int(gl_FragCoord.y);
  ivec4 bytes;
  if (row < u_height) {
    int x = 4 * column;
    bytes = ivec4(lumaAt(x, row), lumaAt(x + 1, row), lumaAt(x + 2, row), lumaAt(x + 3, row));
  } else {
    bytes = ivec4(chromaAt(2 * column, row - u_height), chromaAt(2 * column + 1, row - u_height));
  }
  outColor = vec4(clamp(bytes, 0, 255)) / 255.0;
}
`
