export { CameraStudioScreen } from './camera-studio-screen.tsx'
