export * from './accounts/credits.ts'
export * from './accounts/session.ts'
export * from './accounts/user.ts'
export * from './assistant/agent-run.ts'
export * from './assistant/brand.ts'
export * from './assistant/brief.ts'
export * from './assistant/clip-sets.ts'
export {
  type ClipStory,
  clipSaying,
  clipsJoinedIn,
  partsTogether,
  partsTelling,
  placesSaid,
} from './assistant/clip-story.ts'
export * from './assistant/clips-standing.ts'
export * from './assistant/conversation.ts'
export * from './assistant/finished-clips.ts'
export * from './assistant/joined-clips.ts'
export * from './assistant/message.ts'
export * from './assistant/old-clips.ts'
export * from './assistant/open-plan.ts'
export * from './assistant/run-progress.ts'
export * from './assistant/writing.ts'
export * from './catalogues/catalog.ts'
export * from './catalogues/stock.ts'
export * from './media/highlights.ts'
export * from './media/media.ts'
export * from './media/transcript.ts'
export * from './projects/collection.ts'
export * from './projects/face-detections.ts'
export * from './projects/project.ts'
export * from './projects/quality-analysis.ts'
export * from './projects/render.ts'
export * from './socials/publication.ts'
export * from './socials/social.ts'
export * from './api-error-body.ts'
export { listOfMatching } from './lenient.ts'
export * from './user-event.ts'
