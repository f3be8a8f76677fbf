import {
  blend,
  box,
  disc,
  halo,
  line,
  oval,
  placed,
  repeated,
  shape,
  swing,
  view,
} from '../shapes.ts'
import { books, cloud, fairyLights, microphone, mug, pendant, plant, steam } from './props.ts'

const SPINES = ['#e4572e', '#f3c969', '#2f7f86', '#fff3e0', '#d98a8a']

const shelf = (x: number, y: number, width: number, colour: string): string =>
  box([x + 8, y + 10, width - 16, 14], '#0000001a', 7) + box([x, y, width, 14], colour, 7)

const artPrint = (x: number, y: number, scale: number): string =>
  placed(
    x,
    y,
    scale,
    box([0, 0, 170, 220], '#fffaf0', 8),
    box([14, 14, 142, 192], '#f6d7b0'),
    disc(104, 76, 30, '#e4572e'),
    shape('M14 206V150Q56 92 98 150Q126 124 156 146V206Z', '#2f7f86'),
  )

const table = (top: string, edge: string): string =>
  box([0, 800, 1600, 100], top) + box([0, 800, 1600, 12], edge)

const sunnyWindow = (x: number, y: number, time: number): string =>
  placed(
    x,
    y,
    1,
    box([-14, -14, 348, 428], '#fffaf0', 16),
    view(
      [0, 0, 320, 400],
      [0, 0, 320, 400],
      blend([0, 0, 320, 400], '#8fd0ee', '#eaf8f4'),
      disc(240, 90, 38, '#ffe38a'),
      cloud(110 + 12 * swing(time), 160, 0.7, '#ffffff'),
      disc(60, 420, 130, '#8cc79a'),
      disc(270, 440, 140, '#63ad86'),
    ),
    line('M160 0V400M0 210H320', '#fffaf0', 10),
  )

export const podcastRoom = (time: number): string =>
  [
    blend([0, 0, 1600, 900], '#1f4750', '#173038'),
    repeated(40, (index) => box([index * 40 + 6, 0, 5, 900], '#ffffff0a')),
    box([560, 150, 480, 900], '#d9734e', 240),
    box([600, 190, 400, 900], '#e88d5f', 200),
    pendant(330, 150, '#e9b44c'),
    pendant(1270, 150, '#e9b44c'),
    shelf(30, 420, 250, '#b9794e'),
    books(50, 420, SPINES),
    plant(232, 420, 0.36, '#fff3e0', time),
    artPrint(1380, 290, 0.9),
    plant(1480, 830, 1.05, '#e9b44c', time),
  ].join('')

export const podcastDesk = (time: number, seats: number[]): string =>
  table('#a9683f', '#c98a58') +
  seats
    .map((x) => (x > 800 ? microphone(x - 150, 590, -1) : microphone(x + 150, 590, 1)))
    .join('') +
  mug(230, 850, '#fff3e0', time)

export const homeStudio = (time: number): string =>
  [
    blend([0, 0, 1600, 900], '#e9b9a3', '#f3d5bf'),
    disc(800, 450, 300, '#f9e6d2'),
    sunnyWindow(130, 150, time),
    shelf(990, 330, 420, '#a9683f'),
    books(1010, 330, SPINES),
    plant(1330, 330, 0.46, '#fffaf0', time),
    artPrint(1170, 400, 0.95),
    pendant(590, 130, '#2f7f86'),
    box([0, 720, 1600, 180], '#7fa99b'),
    box([0, 714, 1600, 14], '#fffaf0'),
    plant(1040, 900, 1.3, '#fffaf0', time),
    plant(300, 900, 0.9, '#e4572e', time),
  ].join('')

export const streamRoom = (time: number): string =>
  [
    blend([0, 0, 1600, 900], '#241a5e', '#5b2a86'),
    halo(800, 430, 430, '#b26bff'),
    line('M800 170a270 270 0 1 0 1 0', '#57e6ff33', 34 + 6 * swing(time, 2)),
    line('M800 170a270 270 0 1 0 1 0', '#9ff1ff', 9),
    fairyLights(-20, 560, 60, time),
    fairyLights(1040, 1620, 60, time),
    shelf(110, 400, 330, '#ff7aa2'),
    books(130, 400, ['#57e6ff', '#ffd66b', '#b26bff', '#ff7aa2']),
    plant(370, 400, 0.44, '#f4f1ff', time),
    ...['#ff7aa233', '#ffc2d6'].map((colour, index) =>
      line('M1330 260L1250 400H1320L1290 520L1400 360H1330Z', colour, index ? 8 : 32),
    ),
    box([0, 760, 1600, 140], '#1a1344'),
    box([0, 756, 1600, 6], '#57e6ff'),
    plant(240, 800, 0.95, '#ffd66b', time),
  ].join('')

export const kitchen = (time: number): string =>
  [
    blend([0, 0, 1600, 900], '#5e9c8a', '#86bba5'),
    box([0, 440, 1600, 460], '#e6d9c3'),
    repeated(102, (index) => {
      const row = Math.floor(index / 17)
      return box([(index % 17) * 100 - (row % 2) * 50 + 2, 442 + row * 60, 96, 56], '#fbf3e4', 6)
    }),
    sunnyWindow(120, 130, time),
    pendant(590, 120, '#e4572e'),
    shelf(960, 300, 500, '#b9794e'),
    repeated(4, (index) =>
      placed(
        985 + index * 88,
        300,
        1,
        box([0, -92, 64, 92], '#ffffff77', 12),
        box([6, -58, 52, 52], SPINES[index]!, 8),
        box([6, -104, 52, 16], '#8a5a3a', 5),
      ),
    ),
    plant(1390, 300, 0.42, '#fffaf0', time),
    repeated(3, (index) =>
      placed(
        1140 + index * 130,
        380,
        1,
        line('M0 0V90', '#33283f', 12),
        disc(0, 130, 54 - index * 7, '#c9713f'),
        disc(0, 130, 40 - index * 7, '#e08f57'),
      ),
    ),
  ].join('')

export const kitchenCounter = (time: number): string =>
  table('#c98a58', '#e3b27a') +
  placed(
    1010,
    850,
    1,
    box([-124, -84, 248, 16], '#b8402a', 8),
    box([-100, -104, 200, 104], '#e4572e', 26),
    box([-108, -112, 216, 18], '#f4764f', 9),
    placed(0, -130, 1.2, steam(time)),
  ) +
  oval(540, 850, 130, 20, '#f3d9b0') +
  disc(500, 820, 30, '#e4452e') +
  disc(560, 826, 26, '#f26a45') +
  line('M490 792l10 6l12-8', '#27745a', 6) +
  oval(614, 832, 28, 20, '#ffd23f')
