/*
 * Runs a recording made of separate scenes: countdown, filming, pause, deletion and handing over.
 * One immutable state object is replaced on each change and passed to the owner, so the interface
 * follows without reaching in. A record tap starts or pauses a scene, or asks for a lost camera
 * again, depending on that state. `filming` settles once the current scene has been stored, and
 * both finishing and recovering wait for it before they go on. After `finish` or `dispose` the
 * recorder cannot be used again.
 */
import {
  type Facing,
  type DeviceIssue,
  deviceIssueOf,
  logRefusal,
  MOBILE_VIDEO_BITRATE,
  type RecordedSegment,
  type RunningSegment,
  startSegment,
} from '../../features/capture/index.ts'
import type { PhoneCamera } from './phone-camera.ts'

const MOBILE_COUNTDOWN_STEP_MS = 900

/** The last word is usually still being said when the finger comes down. */
const MOBILE_PAUSE_DELAY_MS = 450

export type MobileScene = RecordedSegment & { durationMs: number }

export type MobileRecorderState = {
  streamsReady: boolean
  cameraError: DeviceIssue | null
  cameraFacing: Facing
  cameraZoom: number
  countdown: number | null
  isRecording: boolean
  isStopping: boolean
  scenes: MobileScene[]
  /** Whole seconds of the running scene. */
  elapsed: number
}

export const OPENING_STATE: MobileRecorderState = {
  streamsReady: false,
  cameraError: null,
  cameraFacing: 'user',
  cameraZoom: 1,
  countdown: null,
  isRecording: false,
  isStopping: false,
  scenes: [],
  elapsed: 0,
}

type MobileRecorderOptions = {
  camera: PhoneCamera
  onChange: (state: MobileRecorderState) => void
  onFinished: (scenes: MobileScene[]) => void
  onStartFailure: (error: unknown) => void
  /** While there are scenes to keep; the record button then asks for the camera again. */
  onCameraGone: (issue: DeviceIssue) => void
  wait?: (milliseconds: number) => Promise<void>
}

export type MobileRecorder = ReturnType<typeof createMobileRecorder>

const sleep = (milliseconds: number) =>
  new Promise<void>((resolve) => setTimeout(resolve, milliseconds))

export function createMobileRecorder({ camera, wait = sleep, ...owner }: MobileRecorderOptions) {
  let state = OPENING_STATE
  let running: RunningSegment | undefined
  // Resolved from the start, so finishing before a scene was filmed does not hang. Failures are
  // passed to `onStartFailure` before they can reject it.
  let filming = Promise.resolve()
  let stoppedAt: number | undefined
  // Set by finishing and by disposing. `isDisposed` marks the second case alone, in which a scene
  // without data is no error worth reporting.
  let isOver = false
  let isDisposed = false
  const update = (patch: Partial<MobileRecorderState>) =>
    owner.onChange((state = { ...state, ...patch }))
  // Runs after each successful opening or flip and sets the zoom back to 1, as the new camera
  // track has not been given the old one.
  const showCamera = () =>
    isOver ||
    update({ streamsReady: true, cameraFacing: camera.facing(), cameraZoom: camera.zoomTo(1) })

  function openCamera(): void {
    camera.open().then(showCamera, (error: unknown) => {
      if (isOver) return
      const cameraError = deviceIssueOf(error)
      // The screen that explains it would take the place of the scenes.
      if (state.scenes.length > 0) owner.onCameraGone(cameraError)
      else update({ cameraError })
    })
  }

  /** Nobody should go on talking to a camera that is gone: the scene ends with what it has. */
  async function recover(): Promise<void> {
    // Camera and microphone may both report their end. The first call clears `streamsReady`, so
    // the second stops here and the camera is not opened twice.
    if (isOver || !state.streamsReady) return
    update({ streamsReady: false })
    stopFilming()
    // The scene has to be stored before the camera is reopened, because `openCamera` looks at
    // `scenes` to choose between a notice and the error screen.
    await filming
    if (!isOver) openCamera()
  }

  openCamera()
  camera.whenLost(() => void recover())

  async function filmScene(): Promise<void> {
    // The camera can vanish during the countdown. The error then goes to `onStartFailure` through
    // the catch in `start`.
    if (!state.streamsReady || camera.canvas.width === 0) {
      throw new Error('The camera has given no picture')
    }
    running = startSegment(camera.canvas, camera.sound(), {
      videoBitsPerSecond: MOBILE_VIDEO_BITRATE,
    })
    const startedAt = performance.now()
    stoppedAt = undefined
    // Measures up to the moment of stopping, not up to when the file is ready. Started at 1000 and
    // stopped at 5600, a scene counts 4600 ms however long writing takes.
    const elapsedMs = () => Math.round((stoppedAt ?? performance.now()) - startedAt)
    // The clock promises nothing until the first picture has been written.
    const clock = setInterval(
      () => running?.hasData() && update({ elapsed: Math.round(elapsedMs() / 1000) }),
      1000,
    )
    update({ isRecording: true })
    const segment = await running.ended
    clearInterval(clock)
    running = undefined
    const scenes = segment
      ? [...state.scenes, { ...segment, durationMs: elapsedMs() }]
      : state.scenes
    // Comes before the throw below, so the state leaves recording even when nothing was written.
    update({ scenes, isRecording: false, isStopping: false, elapsed: 0 })
    if (!segment && !isDisposed) throw new Error('The recorder wrote nothing')
  }

  async function start(): Promise<void> {
    for (const countdown of [3, 2, 1]) {
      update({ countdown })
      await wait(MOBILE_COUNTDOWN_STEP_MS)
      if (isOver) return
    }
    update({ countdown: null })
    filming = filmScene().catch(owner.onStartFailure)
  }

  /** The scene ends here, though its file needs a moment more. */
  function stopFilming(): void {
    // Keeps the first stop time when finishing or losing the camera overlaps with a pause that is
    // still waiting.
    stoppedAt ??= performance.now()
    running?.stop()
  }

  function keep(scenes: MobileScene[]): void {
    update({ scenes })
    // Without scenes a tap no longer asks for a lost camera, so deleting the last one has to do
    // it.
    if (scenes.length === 0 && !state.streamsReady) openCamera()
  }

  async function pause(): Promise<void> {
    update({ isStopping: true })
    await wait(MOBILE_PAUSE_DELAY_MS)
    stopFilming()
  }

  return {
    handleRecordTap(): void {
      if (isOver || state.isStopping || state.countdown !== null) return
      // Without scenes there is nothing to do here, since an opening is already under way or has
      // ended in the error screen.
      if (!state.streamsReady) return state.scenes.length > 0 ? openCamera() : undefined
      void (state.isRecording ? pause() : start())
    },
    async finish(): Promise<void> {
      if (isOver) return
      isOver = true
      stopFilming()
      await filming
      owner.onFinished(state.scenes)
    },
    flipCameraFacing(): void {
      if (state.streamsReady && !state.isRecording) camera.flip().then(showCamera, logRefusal)
    },
    setCameraZoom: (zoom: number) => update({ cameraZoom: camera.zoomTo(zoom) }),
    deleteLastScene: () => keep(state.scenes.slice(0, -1)),
    deleteEverything: () => keep([]),
    dispose(): void {
      isOver = isDisposed = true
      running?.stop()
      camera.close()
    },
  }
}
