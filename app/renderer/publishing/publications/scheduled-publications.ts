import { domainLogger } from '../../foundation/api/index.ts'

const SCHEDULED_PUBLICATIONS_KEY = 'kavrix:scheduled-publications'

/** A post that this device has scheduled. The service cannot be asked for those of one project. */
export type ScheduledPublication = { id: string; platform: string; scheduleAt: string }

type Place = { storage?: Pick<Storage, 'getItem' | 'setItem'>; now?: number }

export function readScheduledPublications(
  projectId: string,
  place: Place = {},
): ScheduledPublication[] {
  return readStore(place).get(projectId) ?? []
}

export function rememberScheduledPublications(
  projectId: string,
  publications: readonly ScheduledPublication[],
  place: Place = {},
): void {
  const store = readStore(place)
  const added = publications.map(({ id, platform, scheduleAt }) => ({ id, platform, scheduleAt }))
  const own = [...(store.get(projectId) ?? []), ...added]
  store.delete(projectId)
  store.set(projectId, own)
  try {
    const { storage = localStorage } = place
    storage.setItem(SCHEDULED_PUBLICATIONS_KEY, JSON.stringify(Object.fromEntries(store)))
  } catch {
    domainLogger.debug('Scheduled publications could not be stored')
  }
}

/** Only what is well formed and still to come. */
function readStore({ storage, now = Date.now() }: Place): Map<string, ScheduledPublication[]> {
  const counts = (entry: Partial<ScheduledPublication> | null): entry is ScheduledPublication =>
    [entry?.id, entry?.platform, entry?.scheduleAt].every((field) => typeof field === 'string') &&
    Date.parse(entry!.scheduleAt!) > now
  try {
    const text = (storage ?? localStorage).getItem(SCHEDULED_PUBLICATIONS_KEY)
    const projects = Object.entries(JSON.parse(text ?? '{}') as object)
      .map(([id, entries]) => [id, Array.isArray(entries) ? entries.filter(counts) : []] as const)
      .filter(([, entries]) => entries.length > 0)
    return new Map(projects as [string, ScheduledPublication[]][])
  } catch {
    return new Map()
  }
}
