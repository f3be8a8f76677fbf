/** Small projects with real media, for tests in a browser. */

export { pixelAt, type Picture } from '../../compositor/testing/index.ts'
export { media as fixtures } from '../../testing/browser-media.ts'
export { configureTestFonts } from '../../testing/test-fonts.ts'
export {
  openCanvas,
  openFile,
  openSquareLottie,
  paintQuarters,
  smallProject,
} from './small-projects.ts'
