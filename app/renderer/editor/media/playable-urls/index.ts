export { usePlayableUrls } from './use-playable-urls.ts'
