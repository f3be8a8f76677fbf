import type { CreationSuggestion } from '../../features/conversations/index.ts'
import type { CreatorType } from '../../foundation/api/index.ts'

const EDIT_FIRST = ['edit', 'clips'] as const
const CLIPS_FIRST = ['clips', 'edit'] as const

/** What each kind of creator most likely came for. */
export const HOME_PROMPTS = {
  PODCASTER: { suggestions: EDIT_FIRST, placeholders: ['podcaster.episode', 'podcaster.clips'] },
  STREAMER: {
    suggestions: CLIPS_FIRST,
    placeholders: ['streamer.moments', 'streamer.vod', 'streamer.recap'],
  },
  YOUTUBER: {
    suggestions: EDIT_FIRST,
    placeholders: ['youtuber.edit', 'youtuber.shorts', 'youtuber.link'],
  },
  SHORTS_REELS: {
    suggestions: EDIT_FIRST,
    placeholders: ['shorts_reels.edit', 'shorts_reels.takes', 'shorts_reels.link'],
  },
  EXPERT: { suggestions: EDIT_FIRST, placeholders: ['expert.webinar', 'expert.lesson'] },
  BUSINESS: { suggestions: EDIT_FIRST, placeholders: ['business.product', 'business.event'] },
  AGENCY: { suggestions: CLIPS_FIRST, placeholders: ['agency.clips', 'agency.edit'] },
  CLIPPER: {
    suggestions: CLIPS_FIRST,
    placeholders: ['clipper.viral', 'clipper.link', 'clipper.podcast'],
  },
  OTHER: { suggestions: CLIPS_FIRST, placeholders: ['any.stream', 'any.edit', 'any.link'] },
} as const satisfies Record<
  CreatorType,
  { suggestions: readonly CreationSuggestion[]; placeholders: readonly string[] }
>
