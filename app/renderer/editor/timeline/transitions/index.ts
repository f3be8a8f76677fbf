export { TransitionBoundary } from './transition-boundary.tsx'
