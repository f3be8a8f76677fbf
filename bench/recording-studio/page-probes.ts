/** Keeps the newest recording, and counts what the page has opened and not let go of. */
export const PROBES = `{
  addEventListener('beforeunload', (event) => event.stopImmediatePropagation(), true)
  const { start } = MediaRecorder.prototype
  MediaRecorder.prototype.start = function (timeslice) {
    const chunks = []
    this.addEventListener('dataavailable', ({ data }) => chunks.push(data))
    window.recorded = new Promise((resolve) => (this.onstop = () => resolve(new Blob(chunks))))
    start.call(this, timeslice)
  }

  window.opened = { tracks: [], workers: new Set(), contexts: [] }
  for (const name of ['getUserMedia', 'getDisplayMedia']) {
    const open = navigator.mediaDevices[name].bind(navigator.mediaDevices)
    navigator.mediaDevices[name] = async (wish) => {
      const stream = await (window.madeCamera?.() ?? open(wish))
      opened.tracks.push(...stream.getTracks())
      return stream
    }
  }
  window.Worker = class extends Worker {
    constructor(...given) {
      super(...given)
      opened.workers.add(this)
    }
    terminate() {
      opened.workers.delete(this)
      super.terminate()
    }
  }
  window.AudioContext = class extends AudioContext {
    constructor(options) {
      super(options)
      opened.contexts.push(this)
    }
  }
}`

/**
 * Meant for evaluate, which gives back the value of the last expression in the block. Tracks that
 * have ended and contexts that were closed are dropped from the lists first; workers need no such
 * step, since the probe removes them on terminate. A worker that closes itself from within would
 * therefore still count. The semicolon before the last parenthesis keeps it from being read as a
 * call on the line above. PROBES must have run in the same page, as it makes the lists.
 */
export const STILL_OPEN = `{
  opened.tracks = opened.tracks.filter(({ readyState }) => readyState === 'live')
  opened.contexts = opened.contexts.filter(({ state }) => state !== 'closed')
  ;({ tracks: opened.tracks.length, workers: opened.workers.size, contexts: opened.contexts.length })
}`

/** From now on the camera flashes and beeps at once, every two seconds. */
export const FLASHING_CAMERA = `void (window.madeCamera = () => {
  const canvas = Object.assign(document.createElement('canvas'), { width: 160, height: 90 })
  const picture = canvas.getContext('2d')
  const sound = new AudioContext()
  const [beep, gain] = [new OscillatorNode(sound), new GainNode(sound, { gain: 0 })]
  const { stream } = beep.connect(gain).connect(sound.createMediaStreamDestination())
  beep.start()
  setInterval(() => {
    const isOn = performance.now() % 2000 < 800
    gain.gain.value = isOn ? 0.5 : 0
    picture.fillStyle = isOn ? 'white' : 'black'
    picture.fillRect(0, 0, 160, 90)
  }, 33)
  return new MediaStream([...canvas.captureStream().getTracks(), ...stream.getTracks()])
})`

/**
 * These values are written into the script as text, so without a bit rate it reads undefined and
 * the browser picks its own. The screen, if there is one, fills the canvas and the camera becomes
 * a small square; otherwise the camera fills it. Pictures keep their full height and lose their
 * sides: 1920 x 1080 drawn on 1080 x 1920 shows the middle 607.5 pixels, from 656.25 on. The
 * script resolves once the seconds are over and recorder and tracks are stopped, and the recorder
 * patched by PROBES leaves the result in window.recorded.
 */
type BareLoop = { width: number; height: number; hasScreen: boolean; bitRate?: number }

/** Draws and records the same sources with nothing else on the page. */
export const bareLoopOf = (
  { width, height, hasScreen, bitRate }: BareLoop,
  seconds: number,
) => `(async () => {
  const video = { width: 1920, height: 1080, frameRate: 30 }
  const camera = await navigator.mediaDevices.getUserMedia({ video, audio: true })
  const streams = ${hasScreen} ? [await navigator.mediaDevices.getDisplayMedia({ video }), camera] : [camera]
  const players = streams.map((srcObject) => Object.assign(document.createElement('video'), { muted: true, srcObject }))
  await Promise.all(players.map((player) => player.play()))
  const canvas = Object.assign(document.createElement('canvas'), { width: ${width}, height: ${height} })
  const context = canvas.getContext('2d', { alpha: false })
  const cover = (player, x, y, width, height) => {
    const shown = Math.min(player.videoWidth, (player.videoHeight * width) / height)
    context.drawImage(player, (player.videoWidth - shown) / 2, 0, shown, player.videoHeight, x, y, width, height)
  }
  const drawing = setInterval(() => {
    cover(players[0], 0, 0, canvas.width, canvas.height)
    if (players[1]) cover(players[1], 20, 20, canvas.width * 0.22, canvas.width * 0.22)
  }, 1000 / 30)
  const stream = new MediaStream([...canvas.captureStream(30).getTracks(), ...camera.getAudioTracks()])
  const recorder = new MediaRecorder(stream, { mimeType: 'video/webm;codecs=vp9,opus', videoBitsPerSecond: ${bitRate} })
  recorder.start(1000)
  await new Promise((resolve) => setTimeout(resolve, ${seconds * 1000}))
  recorder.stop()
  clearInterval(drawing)
  for (const each of [stream, ...streams]) each.getTracks().forEach((track) => track.stop())
})()`
