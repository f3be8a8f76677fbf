import type { DesktopExportCancellation, DesktopExportCreation } from './export-files.ts'
import type {
  DesktopGoogleAuthorizationRequest,
  DesktopGoogleAuthorizationResult,
  DesktopGoogleSignInResult,
} from './google-sign-in.ts'
import type {
  DesktopLinkDownloadOutcome,
  DesktopLinkDownloadProgress,
  DesktopLinkDownloadRequest,
} from './link-downloads.ts'
import type {
  DesktopMediaFile,
  DesktopMediaKind,
  DesktopMediaProcessing,
  DesktopUploadCopyOrigin,
  DesktopUploadSource,
} from './media.ts'
import type { DesktopAppUpdate, DesktopUpdateRestart } from './updates.ts'

/** The property of the page's window that holds the bridge. */
export const BRIDGE_GLOBAL = 'kavrixDesktop'

export type DesktopBridgeGlobalName = typeof BRIDGE_GLOBAL

export const DESKTOP_PLATFORMS = ['win32', 'darwin', 'linux'] as const

export type DesktopPlatform = (typeof DESKTOP_PLATFORMS)[number]

/** Adds a listener and gives the function that removes it. */
export type Subscribe<Payload> = (listener: (payload: Payload) => void) => () => void

export type DesktopMediaBridge = {
  pick(kinds: readonly DesktopMediaKind[]): Promise<DesktopMediaFile[]>
  /** For each file a mark that leads back to it, also after a restart; empty for one not on disk. */
  mark(files: readonly File[]): Promise<string[]>
  /** Files that are not on disk are left out. */
  register(files: readonly File[]): Promise<DesktopMediaFile[]>
  /** Fails for a mark that the application did not give, or has forgotten. */
  registerMarked(marks: readonly string[]): Promise<DesktopMediaFile[]>
  /** For a file that is still being registered and no longer needed: others need not wait for it. */
  stopWaiting(mark: string): Promise<void>
  /** Writes a WAV, WebM or MP4 file that the page made into the library, and registers it. */
  saveRecording(file: File): Promise<DesktopMediaFile>
  locate(hash: string): Promise<DesktopMediaFile | null>
  originOfUploadCopy(hash: string): Promise<DesktopUploadCopyOrigin | null>
  list(): Promise<DesktopMediaFile[]>
  forget(hash: string): Promise<void>
  uploadSource(hash: string): Promise<DesktopUploadSource>
  cancelUploadSource(hash: string): Promise<void>
  onProcessing: Subscribe<DesktopMediaProcessing>
}

export type DesktopExportFilesBridge = {
  create(suggestedName: string): Promise<DesktopExportCreation | DesktopExportCancellation>
  createInDownloads(fileName: string): Promise<DesktopExportCreation>
  /** Completes when every byte of the chunk is on disk at its position. */
  write(id: string, chunk: Uint8Array, position: number): Promise<void>
  close(id: string): Promise<{ path: string }>
  abort(id: string): Promise<void>
  reveal(path: string): Promise<void>
}

export type DesktopAuthBridge = {
  openSignIn(): Promise<void>
  onHandoff: Subscribe<string>
  readonly canSignInWithGoogle: boolean
  signInWithGoogle(): Promise<DesktopGoogleSignInResult>
  cancelGoogleSignIn(): Promise<void>
  authorizeGoogle(
    request: DesktopGoogleAuthorizationRequest,
  ): Promise<DesktopGoogleAuthorizationResult>
  cancelGoogleAuthorization(): Promise<void>
}

export type DesktopTwitchBridge = {
  download(request: DesktopLinkDownloadRequest): Promise<DesktopLinkDownloadOutcome>
  cancel(jobId: string): Promise<void>
  onProgress: Subscribe<DesktopLinkDownloadProgress>
}

export type DesktopYoutubeBridge = DesktopTwitchBridge & {
  pickCookiesFile(): Promise<string | null>
}

export type DesktopShellBridge = {
  /** The path begins with exactly one "/"; the system browser opens it on the website. */
  openWebPage(path: string): Promise<void>
}

export type DesktopUpdatesBridge = {
  current(): Promise<DesktopAppUpdate>
  onChange: Subscribe<DesktopAppUpdate>
  continueWithoutWaiting(): Promise<void>
  retry(): Promise<void>
  restartToInstall(): Promise<DesktopUpdateRestart>
}

export type DesktopBridge = {
  readonly platform: DesktopPlatform
  readonly appVersion: string
  readonly media: DesktopMediaBridge
  readonly exportFiles: DesktopExportFilesBridge
  readonly auth: DesktopAuthBridge
  readonly youtube: DesktopYoutubeBridge
  readonly twitch: DesktopTwitchBridge
  readonly shell: DesktopShellBridge
  readonly updates: DesktopUpdatesBridge
}
