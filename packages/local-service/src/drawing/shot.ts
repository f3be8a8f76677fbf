import { faceAreaOf, type PersonId, personOf, type Pose } from './people.ts'
import { nightTrain, oldTown, platformGame } from './settings/outdoors.ts'
import {
  homeStudio,
  kitchen,
  kitchenCounter,
  podcastDesk,
  podcastRoom,
  streamRoom,
} from './settings/rooms.ts'
import { type Area, box, STAGE, view } from './shapes.ts'

type Setting = {
  behind: (time: number) => string
  /** What stands between the people, at these places, and the camera. */
  inFront?: (time: number, seats: number[]) => string
}

const SETTINGS = {
  oldTown: { behind: oldTown },
  nightTrain: { behind: nightTrain },
  game: { behind: platformGame },
  podcast: { behind: podcastRoom, inFront: podcastDesk },
  studio: { behind: homeStudio },
  stream: { behind: streamRoom },
  kitchen: { behind: kitchen, inFront: kitchenCounter },
} satisfies Record<string, Setting>

/** What the camera sees between two cuts. */
export type Shot = {
  setting: keyof typeof SETTINGS
  /** Nobody, one person or two, from left to right. */
  people: PersonId[]
  /** The first person unless told. */
  speaker?: PersonId
  /** The one person appears in a small picture in the corner. */
  hasCornerCamera?: boolean
}

const CORNER_CAMERA: Area = [20, 655, 400, 225]

function posesOf({ people, speaker = people[0], hasCornerCamera }: Shot): Pose[] {
  return people.map((id, index) => {
    const manner = { phase: index * 2.2, isTalking: id === speaker }
    if (hasCornerCamera) return { x: 220, y: 748, scale: 0.5, ...manner }
    if (people.length === 1) return { x: 800, y: 420, scale: 1.1, ...manner }
    return { x: 470 + index * 660, y: 420, scale: 1, ...manner }
  })
}

/** The whole stage at one moment. */
export function stageOf(shot: Shot, time: number): string {
  const { behind, inFront }: Setting = SETTINGS[shot.setting]
  const poses = posesOf(shot)
  const people = shot.people.map((id, index) => personOf(id, poses[index]!, time)).join('')
  if (!shot.hasCornerCamera) {
    return (
      behind(time) +
      people +
      (inFront?.(
        time,
        poses.map(({ x }) => x),
      ) ?? '')
    )
  }
  const [x, y, width, height] = CORNER_CAMERA
  return [
    behind(time),
    box([x - 6, y - 6, width + 12, height + 12], '#ffffff', 8),
    view(CORNER_CAMERA, [200, 120, 1200, 675], streamRoom(time)),
    view(CORNER_CAMERA, CORNER_CAMERA, people),
  ].join('')
}

const inFractions = ([x, y, width, height]: Area): Area => [
  x / STAGE.width,
  y / STAGE.height,
  width / STAGE.width,
  height / STAGE.height,
]

/** In fractions of the picture. */
export const facesOf = (shot: Shot, time: number): Area[] =>
  posesOf(shot).map((pose) => inFractions(faceAreaOf(pose, time)))

/** In fractions of the picture. */
export const cornerCameraOf = (shot: Shot): Area | undefined =>
  shot.hasCornerCamera ? inFractions(CORNER_CAMERA) : undefined
