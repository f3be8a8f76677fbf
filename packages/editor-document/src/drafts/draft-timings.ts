import type { DraftSession } from './draft-session.ts'

export const draftTimings = {
  localWriteDelayMs: 300,
  bucketWriteDelayMs: 1_500,
  firstRetryDelayMs: 1_000,
  longestRetryDelayMs: 30_000,
  idleCheckpointDelayMs: 60_000,
  /** Of the upload target's life. */
  uploadRenewalShare: 0.75,
  shortestRenewalDelayMs: 30_000,
  keepaliveBodyLimitBytes: 65_536,
  /** Browsers fire a timer with a longer delay at once. */
  longestTimerDelayMs: 2 ** 31 - 1,
} as const

export function draftRetryDelay(failures: number): number {
  const { firstRetryDelayMs, longestRetryDelayMs } = draftTimings
  return Math.min(firstRetryDelayMs * 2 ** (failures - 1), longestRetryDelayMs)
}

/** The target's life is told by the service's clock alone: this computer's may be wrong. */
export function draftRenewalDelay(
  { upload, servedAt, receivedAt }: Pick<DraftSession, 'upload' | 'servedAt' | 'receivedAt'>,
  now: number,
): number {
  const { uploadRenewalShare, shortestRenewalDelayMs, longestTimerDelayMs } = draftTimings
  const begin = upload.issuedAt ?? servedAt
  const life = Date.parse(upload.expiresAt) - (begin === null ? receivedAt : Date.parse(begin))
  const delay = receivedAt + uploadRenewalShare * life - now
  if (Number.isNaN(delay)) return shortestRenewalDelayMs
  return Math.min(Math.max(delay, shortestRenewalDelayMs), longestTimerDelayMs)
}

/** Browsers refuse larger bodies in requests that outlive their page. */
export function fitsKeepaliveBody(body: string): boolean {
  const { keepaliveBodyLimitBytes: limit } = draftTimings
  return body.length <= limit && new TextEncoder().encode(body).length <= limit
}
