/** Every transition is one program that blends two pictures at a progress. */

export { renderTransition } from './render-transition.ts'
export { transitionProgramIdOf, transitionShaderSource } from './transition-program.ts'
