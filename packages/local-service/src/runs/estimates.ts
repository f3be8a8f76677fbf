import type { Credits } from '../credits/credits.ts'
import type { MediaShelf } from '../media/media-shelf.ts'
import type { Brief } from './brief.ts'
import { listeningMsOf, SECONDS_PER_RESULT } from './pace.ts'

export type Estimate = {
  minutesMin: number
  minutesMax: number
  prepared: boolean
  creditsMin: number
  creditsMax: number
  creditsExpected: number
  affordable: boolean
}

export type Estimator = {
  estimate: (userId: string, brief: Brief) => { basic: Estimate; advanced: Estimate }
}

const CREDITS_PER_OUTPUT = { basic: 10, advanced: 30 }

export const createEstimator = (media: MediaShelf, credits: Credits): Estimator => ({
  estimate: (userId, { outputs, media: mediaIds }) => {
    const videos = mediaIds.flatMap((mediaId) => media.get(mediaId) ?? [])
    const prepared = videos.every(({ playback }) => playback)
    const minutes = (listeningMsOf(videos) / 1_000 + outputs * SECONDS_PER_RESULT) / 60
    const levelOf = (level: 'basic' | 'advanced'): Estimate => {
      const creditsExpected = CREDITS_PER_OUTPUT[level] * outputs
      return {
        minutesMin: minutes / 2,
        minutesMax: minutes * 2,
        prepared,
        creditsMin: creditsExpected / 2,
        creditsMax: creditsExpected * 2,
        creditsExpected,
        affordable: credits.balanceOf(userId) >= creditsExpected,
      }
    }
    return { basic: levelOf('basic'), advanced: levelOf('advanced') }
  },
})
