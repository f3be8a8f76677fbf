/** The player that the tools act on. It brings the engine with it. */

export { ClipDocumentPlayer } from './clip-document-player.tsx'
