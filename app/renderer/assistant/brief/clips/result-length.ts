import type { ForeseenResult } from '../../../foundation/api/index.ts'

/** "32 s", "1 min 5 s": whole seconds, as players and lists show them */
export function lengthTextOf({ parts }: Pick<ForeseenResult, 'parts'>): string {
  const ms = parts.reduce((sum, { startMs, endMs }) => sum + endMs - startMs, 0)
  const seconds = Math.max(1, Math.floor(ms / 1000))
  const rest = seconds % 60
  if (seconds < 60) return `${seconds} s`
  return [`${Math.floor(seconds / 60)} min`, rest > 0 && `${rest} s`].filter(Boolean).join(' ')
}
