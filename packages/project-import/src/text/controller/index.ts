export { convertAnimationController } from './convert-animation-controller.ts'
