export { TakeReview, WholeTakePlayback } from './take-review.tsx'
