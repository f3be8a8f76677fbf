/** What becomes of a video. */
export type Form = 'clips' | 'teaser' | 'summary' | 'edit'
