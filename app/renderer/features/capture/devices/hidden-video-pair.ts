/**
 * Makes two muted, barely visible video elements in the document body and takes them away again.
 * Nothing here remembers a pair, so whoever creates one must hand it back for release.
 */
export type HiddenVideoPair = { screen: HTMLVideoElement; webcam: HTMLVideoElement }

// A video that is wholly invisible, or outside the document, may get no new frames.
const BARELY_THERE =
  'position:fixed;top:0;left:0;width:1px;height:1px;overflow:hidden;opacity:0.01;pointer-events:none;z-index:-1'

function appendHiddenVideo(): HTMLVideoElement {
  const video = document.createElement('video')
  video.muted = true
  video.playsInline = true
  video.ariaHidden = 'true'
  video.style.cssText = BARELY_THERE
  return document.body.appendChild(video)
}

export function createHiddenVideoPair(): HiddenVideoPair {
  return { screen: appendHiddenVideo(), webcam: appendHiddenVideo() }
}

export function releaseHiddenVideoPair({ screen, webcam }: HiddenVideoPair): void {
  for (const video of [screen, webcam]) {
    // Lets go of the stream without stopping its tracks, which stays the task of its owner.
    video.srcObject = null
    video.remove()
  }
}
