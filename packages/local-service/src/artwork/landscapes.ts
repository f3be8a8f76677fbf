import { cloud, pine, stars } from '../drawing/settings/props.ts'
import {
  blend,
  box,
  disc,
  group,
  line,
  LOOP_SECONDS,
  oval,
  paired,
  placed,
  repeated,
  scatter,
  shape,
  swing,
  tint,
} from '../drawing/shapes.ts'
import { birds, glitter, glow, ground, mist, ridge, sky, sun, swell } from './scenery.ts'

/** From 0 to 1 once in a loop, each seed at a place of its own. */
const passing = (time: number, seed: number): number => (time / LOOP_SECONDS + scatter(seed)) % 1

const turning = (time: number): number => (time / LOOP_SECONDS) * 2 * Math.PI

const forest = (base: number, scale: number, colour: string): string =>
  repeated(Math.ceil(24 / scale), (tree) =>
    pine(tree * 72 * scale, base, scale * (0.8 + 0.6 * scatter(tree + base)), colour),
  ) + box([0, base, 1600, 900 - base], colour)

const clouds = (colour: string, time: number): string =>
  repeated(4, (index) =>
    cloud(
      190 + index * 400 + 26 * swing(time, 1, index),
      150 + 130 * scatter(index + 2),
      0.9 + 0.6 * scatter(index + 9),
      colour,
    ),
  )

const mountainDawn = (time: number): string =>
  sky('#5a5fb5', '#f59c8f', '#ffd9a0', '#ffd9a0') +
  sun(860, 350 + 8 * swing(time), 72, '#ffe3a3') +
  birds(520, 190, '#4b3a75', time) +
  ridge(1, 590, 280, '#d9879b') +
  mist(440, 220, '#ffd2b8') +
  ridge(2, 700, 260, '#9a5f93') +
  ridge(4, 820, 230, '#5d447e') +
  forest(880, 0.8, '#2b2450')

function stillLake(time: number): string {
  const range = ridge(3, 560, 340, '#7d9cc9') + ridge(5, 570, 190, '#476f9e')
  const above = `<svg width="1600" height="540">${range}</svg>`
  return (
    sky('#3f8fd8', '#bfe4f5', '#ffffff') +
    clouds('#ffffffdd', time) +
    above +
    ground(540, '#a9dcec', '#1f6f96') +
    `<g opacity=".4">${group('translate(0 1080) scale(1 -1)', above)}</g>` +
    repeated(40, (tree) => pine(tree * 42, 540, 0.25 + 0.25 * scatter(tree), '#1d4f55')) +
    glitter(1180, 580, '#ffffff', time) +
    placed(
      760,
      730 + 5 * swing(time),
      1,
      shape('M-120-14Q0 6 120-14Q96 26 0 26T-120-14Z', '#e2572f'),
      box([-16, -52, 32, 48], '#ffc84a', 12) + disc(0, -68, 14, '#3c2a2a'),
      line(`M-6-40L${56 + 20 * swing(time)} 40`, '#5a3a26', 6),
    )
  )
}

const mistyForest = (time: number): string =>
  sky('#cfe8d8', '#fbf6d9', '#fbf6d9') +
  sun(880, 210, 56, '#fff4bd') +
  birds(640, 150, '#4e7f70', time) +
  ['#a3c9b4', '#6fa593', '#3d7a6c', '#16453f']
    .map(
      (colour, layer) =>
        forest(450 + layer * 150, 0.6 + layer * 0.36, colour) +
        (layer < 3 ? mist(420 + layer * 150 + 16 * swing(time, 1, layer), 220, '#eef7e6') : ''),
    )
    .join('')

const dunes = (time: number): string =>
  sky('#f0785a', '#ffc27a', '#ffe9b8') +
  sun(800, 370, 110, '#fff0b8') +
  birds(1000, 200, '#8c3f34', time) +
  swell(1, 520, 36, '#f0a45d') +
  swell(3.4, 620, 52, '#dd7f47', 1.1) +
  swell(5.6, 730, 60, '#b85a3a', 0.9) +
  swell(2.2, 860, 44, '#7c3830', 0.8) +
  line('M620 860V620M620 770h-30q-26 0-26-26v-54M620 730h32q26 0 26-26v-44', '#4a2430', 30)

const sunsetSea = (time: number): string =>
  sky('#3b2c74', '#e0608a', '#ffc078', '#ffc078') +
  sun(800, 480, 96, '#ffd98c') +
  clouds('#ffb3a055', time) +
  ground(520, '#d9688a', '#3a2d70') +
  glitter(800, 520, '#ffe6ae', time) +
  ['#55398a', '#3a2d70', '#231f52']
    .map((colour, row) => swell(turning(time) + row * 2, 760 + row * 52, 12 + row * 4, colour, 4))
    .join('')

const northernLights = (time: number): string =>
  sky('#050b2a', '#0c2f52', '#14606b') +
  stars(70, 560, time) +
  repeated(200, (ray) => {
    const foot = 430 + 80 * Math.sin(ray / 19 + 0.5 * swing(time)) - ray * 0.5
    const height = 270 + 50 * Math.sin(ray / 3.1 + turning(time))
    return blend(
      [ray * 8, foot - height, 8, height],
      '#9d6bff00',
      '#6aa8ff38',
      '#54f5b0c0',
      '#54f5b000',
    )
  }) +
  ridge(6, 760, 260, '#173a5c') +
  forest(860, 0.7, '#061528') +
  glow(800, 830, 170, '#ff9d4a') +
  shape('M715 875L800 765L885 875Z', '#ffb95e') +
  shape('M778 875L800 800L822 875Z', '#8a4320')

const cabin = (x: number, y: number): string =>
  placed(
    x,
    y,
    1,
    box([-90, -110, 180, 110], '#b5432f') + box([44, -200, 26, 70], '#5c3a34'),
    shape('M-116-100L0-200L116-100Z', '#ffffff'),
    box([-62, -76, 44, 40], '#ffd97a', 4) + box([14, -76, 44, 76], '#5c2a22', 4),
  )

const snowyCabin = (time: number): string =>
  sky('#6f97cf', '#d5e5f7', '#ffffff') +
  ridge(2, 600, 330, '#eef4fc') +
  ridge(5, 660, 200, '#aec4e4') +
  forest(690, 0.6, '#5b7fa8') +
  swell(0.4, 720, 22, '#e6effb') +
  cabin(800, 770) +
  swell(3.9, 790, 20, '#ffffff') +
  pine(540, 830, 1.7, '#27506b') +
  pine(1080, 850, 2, '#1e425c') +
  repeated(110, (flake) =>
    disc(
      scatter(flake + 1) * 1600 + 14 * swing(time, 1, flake),
      passing(time, flake + 200) * 920 - 10,
      2 + 4 * scatter(flake + 7),
      '#ffffff',
    ),
  )

const poppies = (time: number): string =>
  sky('#58b0ec', '#d9f1fb', '#ffffff') +
  clouds('#ffffff', time) +
  swell(0.6, 480, 34, '#a9d08a') +
  swell(3.2, 560, 30, '#7db85e') +
  swell(5, 650, 20, '#4f9648') +
  repeated(90, (flower) => {
    const near = flower / 90
    const [x, sway] = [scatter(flower + 1) * 1600, 7 * swing(time, 1, flower)]
    const petals = paired(oval(13, -84, 20, 17, '#ee3f36')) + oval(0, -74, 22, 16, '#d22a2c')
    return group(
      `translate(${x} ${620 + near ** 2 * 340}) scale(${0.3 + near ** 2 * 1.4}) rotate(${sway})`,
      line('M0 0q8-40 0-76', '#2c6b38', 4) + petals + disc(0, -83, 6, '#2a1a22'),
    )
  })

const lighthouse = (time: number): string =>
  sky('#121a4a', '#3d4f96', '#f2a08a') +
  stars(50, 420, time) +
  ground(660, '#4a5596', '#141c48') +
  group(
    `translate(800 262) scale(${swing(time, 1, 1.2)} 1)`,
    shape('M0 0L900-130V130Z', tint('#fff1b8', 0.3)),
  ) +
  glow(800, 262, 150, '#ffe9a3') +
  shape('M732 690L762 300H838L868 690Z', '#f6efe8') +
  shape('M755 390H845L851 470H749ZM743 550H857L863 630H737Z', '#d8473f') +
  box([772, 236, 56, 56], '#fff6cf') +
  box([746, 290, 108, 14], '#1d1f45', 4) +
  shape('M758 238L800 194L842 238Z', '#d8473f') +
  shape('M470 900L590 750L660 730L706 676H900L960 736L1040 760L1150 900Z', '#15173a') +
  swell(turning(time), 850, 12, '#26306b', 5)

const palm = (x: number, scale: number, time: number): string =>
  placed(
    x,
    850,
    scale,
    line('M0 0Q10-260 110-470', '#7a5236', 26),
    repeated(8, (leaf) =>
      group(
        `translate(110 -470) rotate(${leaf * 36 - 216 + 3 * swing(time, 1, leaf)})`,
        shape('M0 0Q110-80 240 20Q110-14 0 0Z', leaf % 2 ? '#1f8a5b' : '#166b4c'),
      ),
    ),
  )

const palmBeach = (time: number): string =>
  sky('#2ea6e8', '#c6f0fa', '#ffffff') +
  clouds('#ffffff', time) +
  ground(500, '#1596c2', '#5fe0d2', '#c8f7e4') +
  swell(1, 730 + 14 * swing(time), 16, '#ffffff', 2) +
  swell(1.3, 756 + 8 * swing(time), 16, '#f7dfae', 2) +
  palm(620, 1.15, time) +
  palm(900, 0.75, time)

const waterfall = (time: number): string =>
  sky('#9fdcf0', '#f3fbe9') +
  ridge(3, 300, 170, '#8cbfae') +
  blend([690, 250, 220, 520], '#8fd8ee', '#ffffff') +
  repeated(34, (streak) =>
    box(
      [704 + scatter(streak + 1) * 186, 250 + passing(time * 3, streak + 40) * 440, 6, 80],
      '#ffffffb0',
      3,
    ),
  ) +
  placed(
    800,
    0,
    1,
    paired(
      shape('M96 250L180 210L420 170L800 120V800H130L104 600L122 430Z', '#44666b'),
      shape('M230 380L420 300L800 280V800H190Z', '#2f4f57'),
      repeated(12, (tree) =>
        pine(150 + tree * 58, 232 - tree * 9, 0.5 + 0.3 * scatter(tree), '#1f6b52'),
      ),
    ),
  ) +
  ground(750, '#5cc7d4', '#17707f') +
  repeated(9, (foam) =>
    disc(660 + foam * 35, 752, 30 + 8 * swing(time, 3, foam * 2), '#ffffffdd'),
  ) +
  glitter(800, 790, '#ffffff', time)

const balloon = (x: number, y: number, scale: number, colour: string): string =>
  placed(
    x,
    y,
    scale,
    paired(line('M26 130L16 176', '#5a3a2a', 3)),
    shape('M-28 134C-170 20-130-130 0-130S170 20 28 134Z', colour),
    shape('M-16 134C-100 20-76-130 0-130S100 20 16 134Z', '#fff4dc'),
    shape('M-6 134C-38 20-28-130 0-130S38 20 6 134Z', colour),
    box([-20, 172, 40, 30], '#7a4c30', 6),
  )

const balloons = (time: number): string =>
  sky('#7fb2e8', '#ffdcc2', '#fff1cf') +
  clouds('#ffffffaa', time) +
  swell(0.3, 680, 40, '#b9c48a') +
  swell(2.8, 770, 40, '#7fa56a') +
  swell(5.1, 860, 30, '#4a7f5a') +
  balloon(480, 430 + 8 * swing(time, 1, 2), 0.6, '#2a9d8f') +
  balloon(1120, 300 + 10 * swing(time, 1, 4), 0.8, '#f2a93b') +
  balloon(800, 350 + 16 * swing(time), 1.4, '#e2503f')

const towers = (seed: number, tallest: number, colour: string, time: number): string =>
  repeated(14, (tower) => {
    const [left, height] = [
      tower * 120 - seed * 20,
      tallest * (0.45 + 0.55 * scatter(tower + seed)),
    ]
    const window = (index: number): string => {
      const isLit = scatter(index + tower * 50 + seed) + 0.03 * swing(time, 1, index) > 0.55
      const top = 716 - height + Math.floor(index / 4) * 30
      return isLit ? box([left + 14 + (index % 4) * 22, top, 11, 14], '#ffd98acc') : ''
    }
    return (
      box([left, 700 - height, 104, height], colour) + repeated(Math.floor(height / 34) * 4, window)
    )
  })

const cityAtNight = (time: number): string =>
  sky('#140f3d', '#5b2f86', '#f0788a', '#f0788a') +
  stars(40, 260, time) +
  sun(1010, 150, 44, '#c9b8ff') +
  towers(1, 500, '#3a2a6e', time) +
  towers(4, 330, '#1a1540', time) +
  ground(700, '#4a2a6e', '#0e0b2c') +
  repeated(4, (light) => glitter(200 + light * 400, 700, '#ffc98a', time + light))

export const LANDSCAPES = {
  mountainDawn,
  stillLake,
  mistyForest,
  dunes,
  sunsetSea,
  northernLights,
  snowyCabin,
  poppies,
  lighthouse,
  palmBeach,
  waterfall,
  balloons,
  cityAtNight,
}
