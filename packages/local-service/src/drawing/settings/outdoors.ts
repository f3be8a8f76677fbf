import {
  blend,
  box,
  disc,
  group,
  halo,
  line,
  LOOP_SECONDS,
  placed,
  repeated,
  scatter,
  shape,
  swing,
} from '../shapes.ts'
import { cloud, fairyLights, pine, plant, stars } from './props.ts'

const FACADES = ['#f6c667', '#f08a6c', '#fbe7cf', '#7cb7c4', '#f4a9a0']

function house(x: number, top: number, colour: string): string {
  const pane = (index: number): string => {
    const [left, y] = [x + 28 + (index % 2) * 74, top + 40 + Math.floor(index / 2) * 100]
    const glass = scatter(x + index) > 0.6 ? '#ffe9a8' : '#4d5480'
    return box([left - 5, y - 5, 50, 68], '#fffaf0', 8) + box([left, y, 40, 58], glass, 5)
  }
  return (
    box([x, top, 170, 900 - top], colour) +
    box([x + 154, top, 16, 900 - top], '#5a2a4a1a') +
    shape(`M${x - 10} ${top}l34-44h122l34 44Z`, '#c4533f') +
    repeated(8, pane)
  )
}

const tram = (x: number, y: number): string =>
  placed(
    x,
    y,
    1,
    disc(-90, -8, 24, '#33283f'),
    disc(90, -8, 24, '#33283f'),
    line('M0-216L50-300', '#33283f', 5),
    box([-165, -200, 330, 184], '#ffc531', 26),
    box([-165, -190, 330, 92], '#fff8e8', 14),
    box([-150, -218, 300, 26], '#8a4a48', 13),
    repeated(5, (index) => box([index * 61 - 147, -176, 50, 64], '#4d5480', 8)),
    box([-165, -44, 330, 10], '#c4533f'),
  )

export const oldTown = (time: number): string =>
  [
    blend([0, 0, 1600, 620], '#5b5bb0', '#e9819a', '#ffd49a'),
    halo(800, 470, 330, '#fff3c9'),
    disc(800, 470, 110, '#fff0c2'),
    cloud(560 + 10 * swing(time), 270, 1, '#ffffff55'),
    cloud(1060 - 10 * swing(time), 200, 1.3, '#ffffff44'),
    shape('M0 560C300 470 520 520 760 548C1000 500 1300 470 1600 540V620H0Z', '#b7729b'),
    blend([0, 570, 1600, 240], '#f7b79b', '#6f86c0'),
    repeated(6, (index) =>
      box(
        [730 - index * 12 + 14 * swing(time, 1, index * 2), 592 + index * 32, 140 + index * 24, 7],
        '#fff0c2aa',
        4,
      ),
    ),
    repeated(4, (index) => house(index * 160 - 50, 230 + index * 85, FACADES[index]!)),
    repeated(4, (index) => house(1010 + index * 160, 470 - index * 80, FACADES[4 - index]!)),
    fairyLights(-20, 800, 20, time),
    fairyLights(800, 1620, 20, time),
    box([0, 810, 1600, 90], '#6b4a6e'),
    box([0, 810, 1600, 12], '#f3d9c0'),
    tram(1330, 800),
    plant(150, 850, 0.9, '#c4533f', time),
  ].join('')

function nightLandscape(time: number): string {
  const passed = (time / LOOP_SECONDS) * 800
  const ridge = 'M0 520L190 330L330 450L560 260L800 500L1010 310L1180 440L1380 290L1600 500V900H0Z'
  return [
    blend([0, 0, 1600, 640], '#141a4a', '#2b5d94', '#7fd6cf'),
    stars(46, 380, time),
    halo(1010, 210, 120, '#fff6dd'),
    disc(1010, 210, 42, '#fff6dd'),
    shape(ridge, '#35508c'),
    shape(
      'M560 260L640 340L586 326L556 356L526 322L470 334ZM1380 290L1446 353L1396 342L1370 366L1346 338L1304 347Z',
      '#dcecff',
    ),
    shape('M0 600C300 500 500 560 800 580S1300 500 1600 590V900H0Z', '#22376b'),
    repeated(26, (index) =>
      pine(index * 100 - passed, 680, 0.6 + scatter(index % 8) * 0.5, '#14224a'),
    ),
  ].join('')
}

export const nightTrain = (time: number): string =>
  [
    nightLandscape(time),
    `<path fill-rule="evenodd" fill="#8a4b3c" d="M0 0H1600V900H0ZM300 70H1300Q1380 70 1380 150V600Q1380 680 1300 680H300Q220 680 220 600V150Q220 70 300 70Z"/>`,
    line(
      'M300 70H1300Q1380 70 1380 150V600Q1380 680 1300 680H300Q220 680 220 600V150Q220 70 300 70Z',
      '#e3b27a',
      16,
    ),
    ...['', 'translate(1600 0) scale(-1 1)'].map((side) =>
      group(
        side,
        shape('M150 40H380C370 260 300 400 240 470C270 560 280 640 276 720H150Z', '#d9594c'),
        line('M220 60C220 240 210 380 196 470M300 60C290 240 250 380 220 466', '#b8433f', 8),
        box([146, 458, 104, 20], '#f3c969', 10),
        halo(76, 300, 110, '#ffe2a0'),
        shape('M46 260H106L122 330H30Z', '#ffe9b8'),
      ),
    ),
    box([0, 740, 1600, 200], '#1f5c66'),
    repeated(5, (index) => box([index * 320 + 8, 724, 304, 240], '#2a7680', 44)),
  ].join('')

const ledge = (x: number, y: number, width: number): string =>
  shape(`M${x} ${y}h${width}l-26 64l-${width / 2 - 26} 40l-${width / 2 - 26}-44Z`, '#4a2f74') +
  box([x - 8, y - 12, width + 16, 30], '#5fe0a8', 15)

const HEART = 'M0 20C-44-10-20-38 0-16C20-38 44-10 0 20Z'

export function platformGame(time: number): string {
  const hero = [
    shape('M-24-52L-78-26L-26-14Z', '#ff5d73'),
    box([-34, -76, 68, 76], '#fff4dc', 26),
    box([-14, -58, 44, 22], '#33285f', 11),
    box([-34, -28, 68, 10], '#ff5d73'),
  ]
  return [
    blend([0, 0, 1600, 900], '#2b1b6b', '#a548b5', '#ffab7b'),
    stars(36, 420, time),
    halo(900, 330, 260, '#ffe9c4'),
    disc(900, 330, 110, '#ffe2b8'),
    shape('M0 760L220 520L420 700L640 560L860 760L1240 500L1600 740V900H0Z', '#7a3c9e'),
    shape('M1030 900V300H1010V230L1090 90L1170 230V300H1150V900Z', '#3a2468'),
    repeated(4, (index) => box([1074, 270 + index * 120, 32, 54], '#ffd66b', 16)),
    cloud(380 + 24 * swing(time), 300, 1.4, '#ffffff33'),
    repeated(9, (index) => cloud(index * 200, 910, 1.5 + scatter(index), '#ffd9cf')),
    ledge(480, 660, 230),
    ledge(820, 600, 200),
    ledge(1240, 450, 220),
    repeated(4, (index) =>
      placed(
        660 + index * 74,
        400 - 46 * Math.sin(index + 0.1) + 6 * swing(time, 2, index),
        1,
        disc(0, 0, 20, '#ffc531'),
        box([-3, -10, 6, 20], '#fff4c2', 3),
      ),
    ),
    placed(
      760 + 165 * swing(time, 1, 0.35 - Math.PI / 2),
      618 + 30 * swing(time, 1, 0.35 + Math.PI / 2) - 130 * Math.abs(swing(time, 1, 0.35)),
      1,
      ...hero,
    ),
    repeated(3, (index) =>
      placed(1380 + index * 70, 70, 1, shape(HEART, index ? '#ffffff33' : '#ff5d73')),
    ),
  ].join('')
}
