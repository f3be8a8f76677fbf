/*
 * Turns a camera and microphone stream into live verdicts, and collects them while a take is being
 * sampled. Faces and levels arrive through callbacks that update short histories; a timer judges
 * light, movement and sound from them, whereas framing is judged as each searched frame comes in.
 * All of it shares the state inside createCoach, so one coach should watch one stream at a time,
 * and the function returned by watch has to be called before the next.
 */
import { createLive } from '../../../foundation/live-value/index.ts'
import { getFaceDetector, trackFaces } from './face-tracking.ts'
import {
  type FaceRect,
  framingVerdict,
  type FramingVerdict,
  largestFaceRect,
  mostFrequent,
  movementVerdict,
  type MovementVerdict,
  toCropBox,
} from './framing.ts'
import { createLightMeter, type LightVerdict } from './light.ts'
import { audioVerdict, type LevelSample, listenToLevel, SILENCE_DB, VOICE_DB } from './sound.ts'
import type { Verdicts } from './verdicts.ts'

/** What the checks saw during one take. Levels count their time from its start. */
export type TakeSamples = {
  /**
   * Framing gets one entry per tick of the timer, about 20 in ten seconds. Movement and light may
   * have fewer, as pending ones are left out.
   */
  framing: FramingVerdict[]
  movement: MovementVerdict[]
  light: LightVerdict[]
  levels: LevelSample[]
}

const JUDGING_INTERVAL_MS = 500
const LEVEL_WINDOW_MS = 4000
const PATIENCE_FOR_SOUND_MS = 5000
/**
 * Counts only frames in which a face was found.
 */
const REMEMBERED_FACES = 18
const REMEMBERED_FRAMINGS = 6

const noSamples = (): TakeSamples => ({ framing: [], movement: [], light: [], levels: [] })

/** Watches camera and microphone, and says how framing, light, sound and movement are doing. */
export function createCoach(getDetector = getFaceDetector) {
  const verdicts = createLive<Verdicts>({
    framing: 'no_face',
    light: 'pending',
    audio: 'pending',
    movement: 'pending',
  })
  const mainFace = createLive<FaceRect | undefined>(undefined)
  const levelDb = createLive(SILENCE_DB)
  /** From the first frame that was searched: loading the detector takes a while, and may fail. */
  const isTrackingFaces = createLive(false)
  const hasFaceTrackingFailed = createLive(false)
  let faceHistory: FaceRect[] = []
  let framings: FramingVerdict[] = []
  let levels: LevelSample[] = []
  let sampling: { startedAt: number; samples: TakeSamples } | undefined

  // An undefined verdict means that there is too little to go by, so the last one stands. Setting
  // only on a change spares the subscribers needless updates.
  function judge<Id extends keyof Verdicts>(id: Id, verdict: Verdicts[Id] | undefined): void {
    if (verdict && verdict !== verdicts.get()[id])
      verdicts.set({ ...verdicts.get(), [id]: verdict })
  }

  function onFaces(faces: FaceRect[], crop: FaceRect): void {
    const largest = largestFaceRect(faces)
    // A frame without a face adds nothing here but clears mainFace below.
    if (largest) faceHistory = [...faceHistory, largest].slice(-REMEMBERED_FACES)
    mainFace.set(largest)
    const framing = framingVerdict(faces.map((face) => toCropBox(face, crop)))
    // The verdict is the most frequent of the last six, so a single missed face does not make it
    // flicker.
    framings = [...framings, framing].slice(-REMEMBERED_FRAMINGS)
    judge('framing', mostFrequent(framings))
    // Set last, so that whoever reacts to it finds face and framing already up to date.
    isTrackingFaces.set(true)
  }

  function onLevel(sample: LevelSample): void {
    levels = [...levels.filter(({ atMs }) => sample.atMs - atMs <= LEVEL_WINDOW_MS), sample]
    // The take gets its own clock: a level at 12500 in a take begun at 12000 is stored at 500.
    sampling?.samples.levels.push({ ...sample, atMs: sample.atMs - sampling.startedAt })
    levelDb.set(sample.rmsDb)
  }

  function judgeSound(listeningSince: number): void {
    const latest = levels.at(-1)
    if (!latest) return
    // One level above VOICE_DB within the last four seconds is enough to judge the sound. Without
    // any, the verdict stays as it was for the first five seconds of listening; after that, a
    // pause that outlasts the window counts as silent.
    if (levels.some(({ rmsDb }) => rmsDb > VOICE_DB)) judge('audio', audioVerdict(levels))
    else if (latest.atMs - listeningSince > PATIENCE_FOR_SOUND_MS) judge('audio', 'silent')
  }

  function sampleVerdicts({ framing, movement, light }: TakeSamples): void {
    const now = verdicts.get()
    framing.push(now.framing)
    if (now.movement !== 'pending') movement.push(now.movement)
    if (now.light !== 'pending') light.push(now.light)
  }

  /** Returns how to stop. */
  function watch(stream: MediaStream, videoOf: () => HTMLVideoElement | null): () => void {
    const startedAt = performance.now()
    const measureLight = createLightMeter()
    function onFailure(): void {
      isTrackingFaces.set(false)
      hasFaceTrackingFailed.set(true)
    }
    // Cleared before tracking starts, so a failure in an earlier watch does not linger and a new
    // one is not overwritten.
    isTrackingFaces.set(false)
    hasFaceTrackingFailed.set(false)
    const stopTracking = trackFaces({ videoOf, getDetector, onFaces, onFailure })
    const stopListening = listenToLevel(stream, onLevel)
    const timer = setInterval(() => {
      const [video, face] = [videoOf(), mainFace.get()]
      // videoWidth is 0 until the video knows its size. Without a picture or a face the last light
      // verdict stays.
      if (video?.videoWidth && face) judge('light', measureLight(video, face))
      judge('movement', movementVerdict(faceHistory))
      judgeSound(startedAt)
      if (sampling) sampleVerdicts(sampling.samples)
    }, JUDGING_INTERVAL_MS)
    return () => {
      stopTracking()
      stopListening()
      clearInterval(timer)
      // Levels from this stream must not count as a voice in the next one.
      levels = []
      mainFace.set(undefined)
    }
  }

  return {
    verdicts,
    mainFace,
    levelDb,
    isTrackingFaces,
    hasFaceTrackingFailed,
    watch,
    startSampling(): void {
      // Starting again drops whatever an unfinished take had gathered.
      sampling = { startedAt: performance.now(), samples: noSamples() }
    },
    stopSampling(): TakeSamples {
      // Stopping without a start gives empty lists, so callers need no check for undefined.
      const samples = sampling?.samples ?? noSamples()
      sampling = undefined
      return samples
    },
  }
}
