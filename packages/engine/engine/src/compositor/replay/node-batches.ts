/*
 * Turns one display object into the triangles, colours and texture that it contributes by itself,
 * leaving its children to the caller. The builder is chosen by the node's class or by the _render
 * method it inherits, and a node that fits none is refused with an error. A builder first makes
 * the scene graph bring its lazily computed data up to date and then reads that data, so the order
 * of calls inside it matters.
 */
import {
  Color,
  Container,
  DRAW_MODES,
  Graphics,
  Mesh,
  MeshMaterial,
  SimplePlane,
  Sprite,
  Text,
} from '../../scene-graph/index.ts'
import type { BLEND_MODES, DisplayObject, Texture } from '../../scene-graph/index.ts'
import type { SceneGeometry } from '../drawing/draw-scene-batch.ts'
import { DisplayTreeReplayError, typeNameOf } from './replay-error.ts'

/** What the scene graph's own renderer would draw for a node, without its children. */
export type NodeBatch = {
  geometry: SceneGeometry
  texture: Texture
  blendMode: BLEND_MODES
  /** For positions that are not in world space yet. */
  translation?: Float32Array
}

const WHITE = 0xffffff
const QUAD_INDICES = new Uint16Array([0, 1, 2, 0, 2, 3])

/** The product of two 24-bit colours, premultiplied, on each of so many vertices. */
const vertexColours = (count: number, alpha: number, tint: number, colour = WHITE): Uint32Array => {
  // An alpha above 1 would push a byte past 255, where Uint8Array wraps round instead of clamping.
  const opacity = Math.min(alpha, 1)
  const channel = (shift: number): number =>
    Math.round((((tint >> shift) & 0xff) * ((colour >> shift) & 0xff) * opacity) / 0xff)
  // Tint 0x80ffff on colour 0xff8000 at opacity 0.5 gives the bytes 64, 64, 0 and 127: colours are
  // rounded, but the alpha of 127.5 is cut by the conversion.
  const bytes = Uint8Array.of(channel(16), channel(8), channel(0), opacity * 0xff)
  // Reading the four bytes back as one word keeps red first in memory, whatever the byte order of
  // the machine.
  return new Uint32Array(count).fill(new Uint32Array(bytes.buffer)[0]!)
}

/** One batch for each run of shapes in one style, whatever the size of the drawing. */
export const graphicsBatches = (node: Graphics): NodeBatch[] => {
  // A path still being drawn has to be ended first, or its shape would be absent from the batches.
  node.finishPoly()
  const { geometry, blendMode, worldAlpha } = node
  const tint = Color.shared.setValue(node.tint).toNumber()
  geometry.updateBatches()
  const translation = node.worldTransform.toArray(true, new Float32Array(9))
  return geometry.batches.map(({ style, start, size, attribStart, attribSize }) => {
    // Values come in pairs, so an attribStart of 4 and an attribSize of 4 take the numbers 8 to
    // 15.
    const pairsOf = (values: number[]): Float32Array =>
      new Float32Array(values.slice(attribStart * 2, (attribStart + attribSize) * 2))
    // Indices count from the first vertex of the whole drawing, but the batch carries just its
    // own: with an attribStart of 4, index 6 becomes 2.
    const indices = geometry.indices.slice(start, start + size).map((index) => index - attribStart)
    return {
      geometry: {
        positions: pairsOf(geometry.points),
        uvs: pairsOf(geometry.uvs),
        colors: vertexColours(attribSize, worldAlpha * style.alpha, tint, style.color),
        indices: new Uint32Array(indices),
        lines: 'native' in style && style.native,
      },
      texture: style.texture,
      blendMode,
      translation,
    }
  })
}

const spriteBatches = (node: Sprite): NodeBatch[] => {
  const { texture, blendMode } = node
  if (!texture.valid) return []
  // Writes world positions into vertexData, which is why a sprite's batch has no translation.
  node.calculateVertices()
  const geometry = {
    positions: node['vertexData'],
    uvs: texture['_uvs'].uvsFloat32,
    colors: vertexColours(4, node.worldAlpha, node.tintValue),
    indices: QUAD_INDICES,
  }
  return [{ geometry, texture, blendMode }]
}

const isBatchable = ({ material, drawMode, verticesBuffer }: Mesh): boolean =>
  material instanceof MeshMaterial &&
  material.batchable &&
  drawMode === DRAW_MODES.TRIANGLES &&
  verticesBuffer.data.length < Mesh.BATCHABLE_SIZE * 2

const meshBatches = (node: Mesh): NodeBatch[] => {
  if (!isBatchable(node)) {
    throw new DisplayTreeReplayError(`mesh drawn unbatched (${typeNameOf(node)})`)
  }
  const { material, texture, blendMode } = node
  // A plane lays out its vertices by the size of its texture, so a changed texture calls for a new
  // layout before they are read.
  if (node instanceof SimplePlane && node['_textureID'] !== texture['_updateID'])
    node.textureUpdated()
  // The UVs are worked out with this matrix, so it has to be current before calculateUvs runs.
  material.uvMatrix.update()
  node.calculateUvs()
  node.calculateVertices()
  if (!texture.valid) return []
  const positions = node['vertexData']
  const geometry = {
    positions,
    uvs: node.uvs,
    colors: vertexColours(positions.length / 2, node.worldAlpha, material.tintValue),
    indices: node.geometry.indexBuffer.data as unknown as SceneGeometry['indices'],
  }
  return [{ geometry, texture, blendMode }]
}

/**
 * Compares the inherited methods by identity: a subclass passes until it overrides _render,
 * because its drawing is then unknown here.
 */
const rendersLike = (node: DisplayObject, type: { prototype: object }): boolean =>
  Reflect.get(node, '_render') === Reflect.get(type.prototype, '_render')

export const nodeBatches = (node: DisplayObject): NodeBatch[] => {
  if (node instanceof Graphics) return graphicsBatches(node)
  if (node instanceof Mesh) return meshBatches(node as Mesh)
  if (node instanceof Text || rendersLike(node, Sprite)) return spriteBatches(node as Sprite)
  if (rendersLike(node, Container)) return []
  throw new DisplayTreeReplayError(`display object ${typeNameOf(node)}`)
}
