export { FramingToolScreen } from './framing-tool-screen.tsx'
