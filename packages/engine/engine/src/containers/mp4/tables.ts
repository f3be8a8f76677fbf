/** What an MP4 file says of its samples, for programs that read its boxes themselves. */

export type { SampleColumns } from '../sample-columns.ts'
export { addFragment } from './fragments.ts'
export { readMovie } from './movie.ts'
export type { Movie } from './movie.ts'
