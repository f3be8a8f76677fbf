/*
 * Builds a function that fills one account with sample projects saved as older-editor documents.
 * For each account it first adds one video and one photo, then a collection, then writes the
 * projects one after another into that collection. Every document builder receives the same
 * material, so the media ids inside the documents are those of the media just added. Poster,
 * position in the collection and dates are set on each project after its document has been
 * written.
 */
import type { StaticLibrary } from '../../catalogue/static-library.ts'
import type { CollectionShelf } from '../../collections/collection-shelf.ts'
import { fittedScriptOf, scriptOf } from '../../drawing/script.ts'
import type { ProjectShelf } from '../../projects/project-shelf.ts'
import { NOMINAL_ADDRESSES } from '../../server/addresses.ts'
import { MEDIA_BUCKET, type Storage } from '../../storage/storage.ts'
import type { DrawnMedia } from '../drawn-media.ts'
import {
  boxOf,
  cutOf,
  DISPLAY,
  type Material,
  rowOf,
  savedProjectOf,
  spanOf,
} from './saved-records.ts'
import { RECAP_SECONDS, weekendRecapOf } from './weekend-recap.ts'

type Collaborators = {
  collections: CollectionShelf
  projects: ProjectShelf
  drawn: DrawnMedia
  storage: Storage
  library: StaticLibrary
}

/**
 * The video and the project posters are all drawn from this script. The recap plays source seconds
 * up to 28, so a script fitted to less than that would give its last cut a negative right trim.
 */
const SCRIPT = fittedScriptOf(
  scriptOf([
    {
      setting: 'nightTrain',
      people: ['mei'],
      says: 'Two days, one bag and no plan. We left on Friday night! By morning we were at the sea.',
      pauseMs: 2_000,
    },
    {
      setting: 'oldTown',
      people: ['mei'],
      says: 'Was it worth the 9 hours on a train? Just look at this place! We walked until our feet gave up.',
      pauseMs: 2_000,
    },
    {
      setting: 'oldTown',
      people: [],
      says: 'Then we sat down by the water and missed the train home. Same again next month?',
    },
  ]),
  30_000,
)
/** Older than every other sample. */
const AGE_MS = 40 * 24 * 3_600_000
/**
 * Sets the project's length, the end of its cut and the span of the circle together, so the three
 * stay equal.
 */
const SHORT_SECONDS = 6

const SAMPLES = [{ title: 'Weekend recap', seconds: RECAP_SECONDS, documentOf: weekendRecapOf }]
const DEFECTIVE_SAMPLES = [
  { title: 'With a shape', seconds: SHORT_SECONDS, documentOf: withShapeOf },
  { title: 'Missing video', seconds: SHORT_SECONDS, documentOf: missingVideoOf },
]

/**
 * Gives a new account a project in the older editor's format; for tests, also one that converts
 * only in part and one that is broken, which would look like faults of Kavrix to a newcomer.
 */
export function createOlderProjects(
  { collections, projects, drawn, storage, library }: Collaborators,
  { now, hasDefective }: { now: () => number; hasDefective: boolean },
): (userId: string) => Promise<void> {
  const samples = hasDefective ? [...SAMPLES, ...DEFECTIVE_SAMPLES] : SAMPLES
  // Called once per account, not once per sample: the projects share one video and one photo.
  const materialOf = (userId: string, createdAt: string): Material => ({
    video: drawn.add(
      {
        userId,
        createdAt,
        fileName: 'weekend.mp4',
        contentType: 'video/mp4',
        sizeBytes: 9_400_000,
      },
      { title: 'Weekend away', script: SCRIPT, width: 720, height: 1280 },
    ),
    photo: drawn.add(
      {
        userId,
        createdAt,
        fileName: 'first-light.jpg',
        contentType: 'image/jpeg',
        sizeBytes: 84_000,
      },
      { title: 'First light', colors: ['#ff6b57', '#ffd166', '#7b4bb7'], width: 900, height: 675 },
    ),
    staticUrlOf: (path) => library.urlOf(NOMINAL_ADDRESSES, path),
  })

  return async (userId) => {
    // Sample 0 is dated 40 days back, sample 1 one second before that and sample 2 two seconds
    // before, so the samples have a definite order by date.
    const timesOf = (secondsEarlier: number) => {
      const time = new Date(now() - AGE_MS - secondsEarlier * 1_000).toISOString()
      return { createdAt: time, updatedAt: time }
    }
    const material = materialOf(userId, timesOf(0).createdAt)
    const { collectionId } = collections.add({
      userId,
      title: 'From the older editor',
      expectedOutputs: samples.length,
      ...timesOf(0),
    })
    // The index is the project's place in the collection, counted from 0. Writes are awaited in
    // turn, so a failed write rejects the whole call and leaves the earlier projects in place.
    for (const [index, { title, seconds, documentOf }] of samples.entries()) {
      const project = projects.add({ userId, title, collectionId })
      const poster = `${MEDIA_BUCKET}/posters/${userId}/${project.projectId}/poster.jpg`
      const size = { width: DISPLAY.width / 2, height: DISPLAY.height / 2 }
      // Posters show the script at 2, 12 and 22 seconds for indexes 0, 1 and 2, which keeps
      // projects with the same video apart.
      storage.describe(poster, 'image/jpeg', {
        script: SCRIPT,
        ...size,
        atMs: 2_000 + index * 10_000,
      })
      await projects.write(project, documentOf(material), {
        ...DISPLAY,
        durationMs: seconds * 1_000,
      })
      projects.change(project.projectId, { poster, originOutput: index, ...timesOf(index) })
    }
  }
}

/**
 * Plays source seconds 12 to 18 from the start of the timeline. With a video of 30 seconds the
 * saved clip starts at -12 and has 12 seconds trimmed from each end.
 */
function shortCutOf({ video }: Material): object {
  return rowOf('main', [cutOf('cut', video, { at: 0, source: [12, 12 + SHORT_SECONDS] })])
}

/** Shapes are not carried over, so this one opens for viewing only. */
function withShapeOf(material: Material): object {
  const shape = {
    id: 'circle',
    type: 'shape',
    ...spanOf(0, SHORT_SECONDS),
    style: {
      ...boxOf([360, 360], [540, 620]),
      shape: 'circle',
      fillColor: '#ffd166',
      hasFill: true,
    },
  }
  return savedProjectOf([shortCutOf(material), rowOf('shapes', [shape])], [material.video])
}

/**
 * The cut still names the video by its id, but the empty media list leaves that id without an
 * entry in the document's library.
 */
function missingVideoOf(material: Material): object {
  return savedProjectOf([shortCutOf(material)], [])
}
