import { mug, plant, stars } from '../drawing/settings/props.ts'
import {
  box,
  disc,
  group,
  line,
  oval,
  paired,
  placed,
  repeated,
  scatter,
  shape,
  swing,
  tint,
} from '../drawing/shapes.ts'
import { ground, sky, sun } from './scenery.ts'

type Coat = { fur: string; marks: string; chest: string }

const GINGER: Coat = { fur: '#f29a45', marks: '#d3702a', chest: '#fff1dc' }
const GREY: Coat = { fur: '#9aa3b5', marks: '#727c92', chest: '#eef1f6' }
const BLACK: Coat = { fur: '#35324a', marks: '#2a283c', chest: '#f4f1f8' }
const CREAM: Coat = { fur: '#fff3e2', marks: '#e9c9a2', chest: '#ffffff' }
const INK = '#241c2c'
const HEART = 'M0 34C-64-10-34-56 0-22C34-56 64-10 0 34Z'

const openEyes = (glance: number, pupil = 15): string =>
  [-62, 62]
    .map(
      (x) =>
        disc(x, -4, 31, '#d8ee8a') +
        oval(x + glance, -4, pupil, 25, INK) +
        disc(x + glance + 8, -15, 7, '#ffffff'),
    )
    .join('')

const SHUT_EYES = paired(line('M36 0q26 24 52 0', INK, 8))
const SUNGLASSES =
  paired(shape('M12-36H118V-4Q116 34 66 34T12-8Z', INK), line('M44-18l-10 22', '#ffffff66', 7)) +
  box([-20, -34, 40, 12], INK)

const head = ({ fur, marks, chest }: Coat, eyes: string): string =>
  paired(
    shape('M36-104L126-178Q148-110 138-36Z', fur),
    shape('M74-100L118-140L124-72Z', '#f5a3a8'),
  ) +
  oval(0, 0, 156, 124, fur) +
  line('M0-116v44M-34-112l6 32M34-112l-6 32', marks, 13) +
  oval(0, 62, 62, 46, chest) +
  eyes +
  shape('M-15 34H15L0 52Z', '#e8707f') +
  paired(line('M0 52q8 24 30 12', INK, 5), line('M84 46l96-14M84 62l92 14', '#ffffffcc', 4))

const sitting = (coat: Coat, eyes: string, tilt: number, time: number): string =>
  oval(800, 792, 230, 24, '#00000022') +
  placed(
    800,
    790,
    1,
    line(`M110-34Q270-30 ${236 + 36 * swing(time, 2)} -230`, coat.marks, 44),
    shape('M-84-330C-190-170-190 0-110 0H110C190 0 190-170 84-330Z', coat.fur),
    oval(0, -190, 72, 120, coat.chest),
    paired(oval(52, -16, 46, 26, coat.chest)),
    group(`translate(0 -400) rotate(${tilt})`, head(coat, eyes)),
  )

const room = (wall: string, floor: string): string => sky(wall, wall) + ground(720, floor, floor)

const sleepingCat = (time: number): string =>
  room('#c9d8f5', '#aabde6') +
  oval(800, 720, 360, 84, '#e8707f') +
  oval(860, 590, 250, 140 + 7 * swing(time), GINGER.fur) +
  line('M860 462v60M930 466l-8 56M996 486l-16 48', GINGER.marks, 18) +
  line('M1080 630Q1060 730 830 712', GINGER.marks, 52) +
  group('translate(680 590) rotate(-10) scale(.92)', head(GINGER, SHUT_EYES)) +
  repeated(3, (index) =>
    placed(
      800 + index * 80,
      350 - index * 80 + 12 * swing(time, 1, index),
      0.8 + index * 0.35,
      line('M0 0h40l-40 44h40', '#ffffff', 10),
    ),
  )

const catInBox = (time: number): string =>
  room('#ffe29a', '#f5c566') +
  placed(800, 440 + 44 * swing(time, 1, -1), 1.15, head(GREY, openEyes(12 * swing(time, 2)))) +
  box([560, 530, 480, 270], '#c98d52', 8) +
  placed(
    800,
    530,
    1,
    paired(shape('M240 0L330 90H250L200 0Z', '#b0763f'), oval(110, 4, 44, 30, GREY.chest)),
  ) +
  box([770, 530, 60, 110], '#e9c08c')

const catAtWindow = (time: number): string =>
  sky('#1a1f52', '#5a4a9c') +
  stars(60, 640, time) +
  sun(960, 220, 100, '#b9b4ff') +
  ground(780, '#8a6aa8', '#4a3872') +
  plant(470, 790, 1.1, '#e8707f', time) +
  sitting(BLACK, openEyes(9, 19), 6 * swing(time), time)

const catWithYarn = (time: number): string =>
  room('#bfeadb', '#93d3bd') +
  sitting(GINGER, openEyes(13 * swing(time)), 9 * swing(time), time) +
  group(
    `translate(${800 + 250 * swing(time)} 790) rotate(${200 * swing(time)})`,
    disc(0, 0, 66, '#e2486a'),
    line('M-56-26Q0-40 50-38M-62 4Q0-14 62-10M-52 34Q0 14 60 20M-14-60Q-40 0-20 58', '#ff9db2', 6),
  )

const coolCat = (time: number): string =>
  sky('#ff7ab0', '#ffb36b') +
  repeated(12, (ray) =>
    group(
      `translate(800 420) rotate(${ray * 30 + time * 7.5})`,
      shape('M0 0L1000-130V130Z', '#ffffff26'),
    ),
  ) +
  sitting(CREAM, SUNGLASSES, 10 * swing(time, 4), time)

const typingCat = (time: number): string =>
  room('#d9cdf7', '#8a6a56') +
  sitting(GREY, openEyes(10 * swing(time, 3), 11), 3 * swing(time, 8), time) +
  box([600, 540, 400, 250], '#e6e8f0', 20) +
  box([560, 780, 480, 22], '#bfc3d4', 10) +
  placed(800, 668, 0.8, shape(HEART, '#bfc3d4')) +
  mug(470, 800, '#e2503f', time)

const catInLove = (time: number): string =>
  room('#ffd0dc', '#ffb3c6') +
  repeated(16, (heart) =>
    placed(
      250 + scatter(heart + 1) * 1100,
      90 + scatter(heart + 30) * 560 + 22 * swing(time, 1, heart),
      0.5 + 0.7 * scatter(heart + 9),
      shape(HEART, tint('#ff5c85', 0.55)),
    ),
  ) +
  sitting(
    BLACK,
    paired(placed(62, 0, 0.95 + 0.15 * swing(time, 4), shape(HEART, '#ff4d79'))),
    0,
    time,
  )

const CONFETTI = ['#ffd23f', '#ff5c85', '#ffffff', '#54e0b0']

const partyCat = (time: number): string =>
  room('#4fa8f0', '#3a8ad6') +
  repeated(70, (piece) =>
    group(
      `translate(${scatter(piece + 1) * 1600} ${((time / 4 + scatter(piece + 80)) % 1) * 940 - 20}) rotate(${piece * 40 + time * 90})`,
      box([-12, -6, 24, 12], CONFETTI[piece % 4]!, 2),
    ),
  ) +
  sitting(
    GINGER,
    SHUT_EYES + shape('M-58-108L0-270L58-108Z', '#7a4de0') + disc(0, -272, 20, '#ffd23f'),
    12 * swing(time, 2),
    time,
  )

export const CATS = {
  sleepingCat,
  catInBox,
  catAtWindow,
  catWithYarn,
  coolCat,
  typingCat,
  catInLove,
  partyCat,
}
