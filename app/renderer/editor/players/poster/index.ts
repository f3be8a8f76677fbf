export { renderPosterFrame } from './poster-frame.ts'
