import type { Credits } from '../credits/credits.ts'
import type { MediaShelf } from '../media/media-shelf.ts'
import type { Brief } from './brief.ts'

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

const MINUTES = { basic: [1, 5], advanced: [15, 30] } as const
const CREDITS_PER_OUTPUT = { basic: 10, advanced: 30 }

export const createEstimator = (media: MediaShelf, credits: Credits): Estimator => ({
  estimate: (userId, { outputs, media: mediaIds }) => {
    const prepared = mediaIds.every((mediaId) => media.get(mediaId)?.playback)
    const levelOf = (level: 'basic' | 'advanced'): Estimate => {
      const [minutesMin, minutesMax] = MINUTES[level]
      const creditsExpected = CREDITS_PER_OUTPUT[level] * outputs
      return {
        minutesMin,
        minutesMax,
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
