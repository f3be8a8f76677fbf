/** What the service hands the render page. */
export type RenderOrder = {
  document: unknown
  frameRate: number
  /** By the id in the document. A medium that is not listed may not or cannot be read. */
  mediaUrls: Record<string, string>
  staticAssetsBase: string
  fontStylesheetBase: string
}

/** How the page says that it has ended. Without a failure the video is whole. */
export type RenderEnd = { failure?: string; missingMediaIds?: string[] }
