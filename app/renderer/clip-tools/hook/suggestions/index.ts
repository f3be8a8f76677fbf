/** What a clip's own words suggest as its hook. */

export { wordsInScenes } from './spoken-sentences.ts'
export * from './teaser-moments.ts'
export * from './text-ideas.ts'
