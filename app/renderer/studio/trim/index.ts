export { StudioClipTrimModal } from './deferred-trim-modal.tsx'
