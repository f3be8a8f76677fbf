const DEMO_IDS = ['edit', 'podcast', 'stream', 'gaming', 'youtube'] as const

export type DemoId = (typeof DEMO_IDS)[number]

export function isDemoId(value: unknown): value is DemoId {
  return DEMO_IDS.some((id) => id === value)
}
