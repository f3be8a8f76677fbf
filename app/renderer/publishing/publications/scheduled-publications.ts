import { domainLogger } from '../../foundation/api/index.ts'
import { storedRecord } from '../../foundation/stored-values/index.ts'

const SCHEDULED_PUBLICATIONS_KEY = 'kavrix:scheduled-publications'

/** A post that this device has scheduled. The service cannot be asked for those of one project. */
export type ScheduledPublication = { id: string; platform: string; scheduleAt: string }

type Place = { storage?: Storage; now?: number }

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
  const isStored = storedIn(place).write(Object.fromEntries(store))
  if (!isStored) domainLogger.debug('Scheduled publications could not be stored')
}

const storedIn = ({ storage }: Place) =>
  storedRecord(SCHEDULED_PUBLICATIONS_KEY, storage && (() => storage))

/** Only what is well formed and still to come. */
function readStore(place: Place): Map<string, ScheduledPublication[]> {
  const { now = Date.now() } = place
  const counts = (entry: Partial<ScheduledPublication> | null): entry is ScheduledPublication =>
    [entry?.id, entry?.platform, entry?.scheduleAt].every((field) => typeof field === 'string') &&
    Date.parse(entry!.scheduleAt!) > now
  const projects = Object.entries(storedIn(place).read())
    .map(([id, entries]) => [id, Array.isArray(entries) ? entries.filter(counts) : []] as const)
    .filter(([, entries]) => entries.length > 0)
  return new Map(projects)
}
