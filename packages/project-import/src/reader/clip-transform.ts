import type { Crop, Transform, Zoom } from '@kavrix/editor-document'

import type { ImportIssue } from '../issues/index.ts'
import {
  customDataValue,
  isFiniteNumber,
  listOf,
  ownValue,
  recordsOf,
  type SavedRecord,
} from '../saved-values.ts'
import { type CropPixels, fitCropFractions } from './crop.ts'

type Pair = [x: number, y: number]
type Corners = [topLeft: number, topRight: number, bottomRight: number, bottomLeft: number]

export type ClipTransformReading = {
  cropPixels: CropPixels
  savedZoom: Pair
  pan: Pair
  sourceWidth: number
  sourceHeight: number
  /** Negative where the clip is mirrored. */
  scaledWidth: number
  scaledHeight: number
  shortSide: number
  keyedRadius: boolean
  animatedScale: boolean
  /** Their paths are relative to the clip. */
  findings: ImportIssue[]
  crop: Crop
  zoom: Zoom
  /** Fractions of the short side. */
  cornerRadius: Corners
  transform: Transform
}

const ANIMATION_PHASES = ['animationDataIn', 'animationDataOut', 'animationDataLoop']

/** Throws for a geometry that nothing can be computed from. */
export function readClipTransform(style: SavedRecord, clip: SavedRecord): ClipTransformReading {
  const width = Math.abs(geometryNumber(style.width))
  const height = Math.abs(geometryNumber(style.height))
  const cropPixels = vectorOf<CropPixels>(style, 'crop', [0, 0, 0, 0])
  const savedZoom = vectorOf<Pair>(style, 'zoom', [1, 1])
  const pan = vectorOf<Pair>(style, 'cropOffset', [0, 0])
  const [scaleX, scaleY] = vectorOf<Pair>(style, 'scale', [1, 1])
  const [x, y] = vectorOf<Pair>(style, 'position', [0, 0])
  const radii = vectorOf<Corners>(style, 'cornerRadius', [0, 0, 0, 0])
  const rotation = geometryNumber(style.rotation ?? 0)

  const sourceWidth = width + cropPixels[0] + cropPixels[2]
  const sourceHeight = height + cropPixels[1] + cropPixels[3]
  const scaledWidth = width * scaleX
  const scaledHeight = height * scaleY
  const size = { width: Math.abs(scaledWidth), height: Math.abs(scaledHeight) }
  const shortSide = Math.min(size.width, size.height)

  const { keyedRadius, animatedScale } = animatedGeometryOf(clip)
  const relative = style.relativeCornerRadius === true
  const followsPercent = !relative && !keyedRadius && !animatedScale
  const percent = followsPercent ? customDataValue(clip, 'cornerRadiusPercent') : undefined
  const deforms = Math.abs(scaleX) !== Math.abs(scaleY) || animatedScale

  return {
    cropPixels,
    savedZoom,
    pan,
    sourceWidth,
    sourceHeight,
    scaledWidth,
    scaledHeight,
    shortSide,
    keyedRadius,
    animatedScale,
    findings: findingsOf(relative && deforms && radii.some((radius) => radius > 0), savedZoom),
    crop: cropFractionsOf(cropPixels, sourceWidth, sourceHeight),
    zoom: {
      factor: savedZoom[0],
      centerX: 0.5 + fractionOf(pan[0], width),
      centerY: 0.5 + fractionOf(pan[1], height),
    },
    cornerRadius: cornerFractionsOf(radii, shortSide, percent),
    transform: {
      x,
      y,
      ...size,
      rotation,
      ...(scaledWidth < 0 && { reflectX: true }),
      ...(scaledHeight < 0 && { reflectY: true }),
    },
  }
}

function geometryNumber(value: unknown): number {
  if (!isFiniteNumber(value)) throw new Error('Invalid saved geometry number')
  return value
}

function vectorOf<Vector extends number[]>(
  style: SavedRecord,
  field: string,
  fallback: Vector,
): Vector {
  const saved = style[field] ?? fallback
  if (!Array.isArray(saved) || saved.length !== fallback.length)
    throw new Error(`Invalid saved ${field}`)
  return saved.map(geometryNumber) as Vector
}

function animatedGeometryOf(clip: SavedRecord): { keyedRadius: boolean; animatedScale: boolean } {
  const tracks = ownValue(clip.propertyAnimator, 'tracks') ?? []
  if (!Array.isArray(tracks)) throw new Error('Invalid saved property animation')
  const keyed = recordsOf(tracks).filter(({ keyframes }) => listOf(keyframes).length > 0)
  const moved = ANIMATION_PHASES.flatMap((phase) =>
    recordsOf(ownValue(ownValue(clip.animationController, phase), 'propertyAnimations')),
  )
  return {
    keyedRadius: keyed.some(keysRadius),
    animatedScale:
      keyed.some(({ property }) => property === 'scale') ||
      [...keyed, ...moved].some(({ property }) => property === 'scaleX' || property === 'scaleY'),
  }
}

export function keysRadius({ property, keyframes }: SavedRecord): boolean {
  return (
    typeof property === 'string' &&
    property.startsWith('cornerRadius') &&
    listOf(keyframes).length > 0
  )
}

function fractionOf(part: number, whole: number): number {
  return whole > 0 ? part / whole : 0
}

function cropFractionsOf(pixels: CropPixels, width: number, height: number): Crop {
  const [left, right] = fitCropFractions(fractionOf(pixels[0], width), fractionOf(pixels[2], width))
  const [top, bottom] = fitCropFractions(
    fractionOf(pixels[1], height),
    fractionOf(pixels[3], height),
  )
  return { left, top, right, bottom }
}

/** A remembered percentage counts from 0 to 100 of half the short side. */
function cornerFractionsOf(radii: Corners, shortSide: number, percent: unknown): Corners {
  return radii.map((radius) =>
    isFiniteNumber(percent)
      ? Math.min(Math.max(percent, 0), 100) / 200
      : Math.min(fractionOf(Math.max(radius, 0), shortSide), 1),
  ) as Corners
}

function findingsOf(radiusDeforms: boolean, [zoomX, zoomY]: Pair): ImportIssue[] {
  const findings: ImportIssue[] = []
  if (radiusDeforms) {
    findings.push({
      code: 'relative-corner-radius',
      path: 'style.relativeCornerRadius',
      message:
        'Relative corner radius scales with the sprite in main; native keeps a fraction of the displayed short side',
    })
  }
  if (zoomX !== zoomY) {
    findings.push({
      code: 'anisotropic-zoom',
      path: 'style.zoom',
      message: `Saved zoom [${zoomX}, ${zoomY}] magnifies the axes differently; native keeps the horizontal factor`,
      details: { zoomX, zoomY },
    })
  }
  return findings
}
