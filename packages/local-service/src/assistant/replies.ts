import { readFileSync } from 'node:fs'

import type { Aspect } from '../projects/clip-document.ts'
import type { Brief, Goal } from '../runs/brief.ts'

type Replies = {
  askForVideo: string
  askForGoal: string
  goals: { label: string; detail: string; reply: string }[]
  briefs: Record<Goal, string>
  summaries: Record<Goal, string>
  working: string
  delivered: string
  momentTitles: string[]
  skills: string[]
}

export const REPLIES = JSON.parse(
  readFileSync(new URL('../../content/replies.json', import.meta.url), 'utf8'),
) as Replies

const GOAL_WORDS: [Goal, RegExp][] = [
  ['TEASER', /teaser|trailer|tráiler|bande-annonce/i],
  ['CLIPS', /clip|short|reel|moment|highlight/i],
  ['EDIT', /edit|video|cut|vídeo|montage|montar/i],
]
const MAX_OUTPUTS = 10

/** The job that a request asks for, or nothing when it doesn't say what the video should become. */
export function briefOf(request: string, media: string[], language: string): Brief | undefined {
  const goal = GOAL_WORDS.find(([, words]) => words.test(request))?.[0]
  if (!goal) return undefined
  const count = Number(request.match(/\b\d{1,2}\b/)?.[0] ?? 3)
  return {
    goal,
    request,
    format: { aspect: aspectOf(request) },
    outputs: goal === 'CLIPS' ? Math.min(Math.max(count, 1), MAX_OUTPUTS) : 1,
    language,
    platforms: [],
    media,
    baseProject: null,
    tier: 'standard',
    level: 'basic',
  }
}

function aspectOf(request: string): Aspect {
  if (/16:9|horizontal|landscape|wide/i.test(request)) return '16:9'
  return /1:1|square/i.test(request) ? '1:1' : '9:16'
}
