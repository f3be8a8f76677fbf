export { extractVideoLinks, newVideoLinks } from './links-in-text.ts'
export * from './video-links.ts'
