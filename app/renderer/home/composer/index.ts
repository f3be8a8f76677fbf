export { HomeComposer } from './home-composer.tsx'
export { useDesktopComposer } from './use-desktop-composer.ts'
