export { createLive, type Live, useLive } from './live-value.ts'
