// Plain MP4 comes last: a platform without an AAC encoder fills it with VP9, which the engine
// does not read from MP4, while the same picture in WebM opens as it is.
const WITH_SOUND = [
  'video/mp4;codecs=avc3,mp4a.40.2',
  'video/webm;codecs=vp9,opus',
  'video/webm;codecs=vp8,opus',
  'video/webm',
  'video/mp4',
]
const SILENT = [
  'video/mp4;codecs=avc3',
  'video/webm;codecs=vp9',
  'video/webm;codecs=vp8',
  'video/webm',
  'video/mp4',
]
const SOUND_ONLY = ['audio/webm;codecs=opus', 'audio/webm', 'audio/mp4', 'audio/ogg']

export function pickRecorderMimeType(
  stream: MediaStream,
  isSupported = (type: string): boolean => globalThis.MediaRecorder?.isTypeSupported(type),
): string | undefined {
  if (stream.getAudioTracks().length === 0) return SILENT.find(isSupported)
  return (stream.getVideoTracks().length > 0 ? WITH_SOUND : SOUND_ONLY).find(isSupported)
}

export function recordingExtensionOf(mimeType: string): 'mp4' | 'webm' {
  return mimeType.includes('mp4') ? 'mp4' : 'webm'
}
