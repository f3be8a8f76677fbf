export { MobileRecorderFrame } from './mobile-recorder-frame.tsx'
