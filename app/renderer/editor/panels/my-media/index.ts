export { MyMediaPanel } from './my-media-panel.tsx'
