export * from './b-roll-clips.ts'
