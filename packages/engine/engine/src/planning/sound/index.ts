export { planAudio } from './plan-audio.ts'
