export { FramingToolScreen } from './tool/framing-tool-screen.tsx'
