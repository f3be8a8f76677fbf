/**
 * Converts between stored snake-case keys and uniform names; `uCornerRadiusTL` becomes
 * `corner_radius_t_l`, one underscore before each capital but the first.
 */
const UNIFORM_NAME = /^u[A-Z][A-Za-z]*$/

/** The stored key `blur_radius` is the uniform `uBlurRadius`. */
export const toUniformName = (key: string): string => {
  const pieces = key.split('_').map((piece) => piece.charAt(0).toUpperCase() + piece.slice(1))
  return `u${pieces.join('')}`
}

export const fromUniformName = (name: string): string => {
  if (!UNIFORM_NAME.test(name)) throw new Error(`Not a shader uniform name: ${name}`)
  return name
    .slice(1)
    .replace(/(?!^)[A-Z]/g, '_$&')
    .toLowerCase()
}
