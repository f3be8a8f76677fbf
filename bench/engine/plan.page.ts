/** What the benchmark's server tells its page. */
export type Plan = {
  chosen: string[]
  isFull: boolean
  probeSeconds: number
  urls: Record<
    'minute' | 'mp4' | 'fragments' | 'webm' | 'mp3' | 'small' | 'vertical' | 'song',
    string
  >
}
