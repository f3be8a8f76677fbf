/** A picture or a video of the sample content, told in words that ffmpeg can draw. */
export type Scene = {
  title: string
  /** Colours of the moving background, as "#rrggbb". */
  colors: string[]
  width: number
  height: number
  /** Length of a video; a scene without one is a still picture. */
  seconds?: number
  /** The moment of the video that a still picture shows. */
  atSeconds?: number
}

export type SceneDrawer = (scene: Scene, file: string) => Promise<void>
