import { z } from 'zod/mini'

const idSchema = z.union([z.string(), z.number()])

/** The detection file of one media. Times are seconds, places fractions of the frame. */
export const faceDetectionsSchema = z.object({
  /** Samples of a track per second; 4 when absent. Readers walk every frame, hence the limit. */
  face_fps: z.optional(z.number().check(z.positive(), z.lte(240))),
  /** The shots. */
  scenes: z.array(z.object({ id: idSchema, start: z.number(), end: z.number() })),
  tracks: z.array(
    z.object({
      id: idSchema,
      /** Time, left, top, width and height. */
      samples: z.array(z.tuple([z.number(), z.number(), z.number(), z.number(), z.number()])),
    }),
  ),
  /** Corner cameras, each with its shot and the face inside it. */
  boxes: z.array(
    z.object({
      scene: idSchema,
      track: z.nullish(idSchema),
      x: z.number(),
      y: z.number(),
      w: z.number(),
      h: z.number(),
    }),
  ),
})
export type FaceDetections = z.infer<typeof faceDetectionsSchema>
