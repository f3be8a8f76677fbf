import {
  cellShots,
  centreRegionOnFace,
  clearOtherCellsOfFaces,
  defaultCellRegions,
  faceCellsOf,
  fillWholeSourceCells,
  keepFacesWhole,
  largestBoxes,
  type LayoutFraming,
  personCrop,
  placeFacesInFaceCells,
  placeOverlayFaceCell,
  presetCellRegions,
  regionsOfShots,
  spreadRemainingCells,
  withRegions,
} from '../../layouts/geometry/index.ts'
import { type FaceBox, topFaces } from '../faces/index.ts'
import { peopleLayoutFor } from './content-type-framing.ts'
import type { SceneSubject } from './scene-framing.ts'

function peopleCellRegions(faces: readonly FaceBox[], sourceAspect: number): LayoutFraming {
  const people = topFaces(faces)
  const layoutId = peopleLayoutFor(people.length)
  const crops = regionsOfShots(cellShots(layoutId).slice(0, people.length), (shot, index) =>
    personCrop(people[index]!, shot, sourceAspect, people.toSpliced(index, 1)),
  )
  return withRegions(defaultCellRegions(layoutId, sourceAspect), crops)
}

/** A layout without a face cell still has to show the person. */
function centreOnLargestFace(framing: LayoutFraming, faces: readonly FaceBox[]): LayoutFraming {
  const { layoutId, regions } = framing
  const [face] = largestBoxes(faces, 1)
  if (!face || faceCellsOf(layoutId).length > 0) return framing
  return withRegions(
    framing,
    regionsOfShots(cellShots(layoutId), ({ id }) => centreRegionOnFace(regions[id]!, face)),
  )
}

/** What each cell of a layout shows of a scene before anybody moves it. */
export function regionsForScene(
  layoutId: string,
  scene: SceneSubject,
  sourceAspect: number,
): LayoutFraming {
  const { kind, faces } = scene
  if (kind === 'people' && layoutId === peopleLayoutFor(faces.length)) {
    return peopleCellRegions(faces, sourceAspect)
  }
  const start =
    kind === 'camera'
      ? presetCellRegions(layoutId, sourceAspect)
      : spreadRemainingCells(defaultCellRegions(layoutId, sourceAspect), faces.length, sourceAspect)
  const placed = placeFacesInFaceCells(start, faces, sourceAspect)
  if (kind === 'facecam' || kind === 'content') {
    return fillWholeSourceCells(placeOverlayFaceCell(placed, scene, sourceAspect), sourceAspect)
  }
  const cleared = kind === 'camera' ? clearOtherCellsOfFaces(placed, faces) : placed
  const filled = fillWholeSourceCells(cleared, sourceAspect)
  return keepFacesWhole(centreOnLargestFace(filled, faces), faces)
}
