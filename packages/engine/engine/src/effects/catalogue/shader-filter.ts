/*
 * Puts together the GLSL text of a filter: a shared head, then uniform declarations generated from
 * the property list, then the body. The same list is kept in `properties`, so the declared
 * uniforms and the described properties stay in step.
 */
import { type ShaderProperty, uniformDeclarationsOf } from '../../shader-properties/index.ts'

export type ShaderFilter = {
  id: string
  name: string
  /** In the GLSL 1 filter dialect. */
  fragmentSrc: string
  properties: readonly ShaderProperty[]
  autoFit: false
  noTransform: true
}

/** What the text of every filter begins with. */
export const FILTER_HEAD = /* glsl */ `
varying vec2 vTextureCoord;
uniform sampler2D uSampler;
uniform highp vec4 inputSize;
uniform highp vec4 outputFrame;
uniform highp vec4 inputClamp;
uniform float uTime;

// smoothstep, but defined for falling and for equal edges too.
float ramp(float start, float end, float x) {
  if (start == end) return step(start, x);
  float u = clamp((x - start) / (end - start), 0.0, 1.0);
  return u * u * (3.0 - 2.0 * u);
}

vec2 toFrame(vec2 t) { return t * inputSize.xy / outputFrame.zw; }
float aspect() { return outputFrame.z / outputFrame.w; }
`

/**
 * The head comes first, so that the declarations and the body can use its varyings, uniforms and
 * helpers. A body must not declare a property again.
 */
export const defineFilter = (
  head: string,
  [id, name]: [id: string, name: string],
  properties: readonly ShaderProperty[],
  body: string,
): ShaderFilter => ({
  id,
  name,
  fragmentSrc: `${head}\n${uniformDeclarationsOf(properties)}\n${body}`,
  properties,
  autoFit: false,
  noTransform: true,
})
