/** The editor's canvas over one document, without the rest of the editor. */

export { DocumentCanvasView } from './document-canvas-view.tsx'
export { type DocumentCanvasState, useDocumentCanvas } from './use-document-canvas.ts'
