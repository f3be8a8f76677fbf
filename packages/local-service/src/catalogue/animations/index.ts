/** The catalogue's animated texts and motion backgrounds, composed from shapes and words. */

import { MOTION_BACKGROUNDS } from './motion-backgrounds.ts'
import { SOCIAL_BADGES } from './social-badges.ts'
import { TITLES } from './titles.ts'

const below = (folder: string, files: Record<string, () => object>) =>
  Object.entries(files).map(([name, compose]) => [`${folder}/${name}.json`, compose] as const)

/** By their path among the static files. */
export const COMPOSED_FILES: ReadonlyMap<string, () => object> = new Map([
  ...below('animated-texts', { ...TITLES, ...SOCIAL_BADGES }),
  ...below('motion', MOTION_BACKGROUNDS),
])
