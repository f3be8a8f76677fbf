export { toGlslEs3 } from './to-glsl-es3.ts'
export type { ShaderPrecision } from './to-glsl-es3.ts'
export { fromUniformName, toUniformName } from './uniform-names.ts'
