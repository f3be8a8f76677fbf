export { listenForWords } from './heard-words.ts'
export { createWordFollower, type FollowMode, type WordFollower } from './word-follower.ts'
