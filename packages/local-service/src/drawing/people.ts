import {
  type Area,
  box,
  disc,
  group,
  line,
  oval,
  paired,
  placed,
  repeated,
  shape,
  swing,
  tint,
} from './shapes.ts'

type Person = {
  skin: string
  shade: string
  lips: string
  hair: string
  cut: keyof typeof HAIRCUTS
  top: string
  jacket?: string
  wears?: keyof typeof ACCESSORIES
  /** One of the speech synthesiser's. */
  voice: 'slt' | 'rms' | 'awb'
}

/** Where the middle of a face rests on the stage, and how its owner behaves. */
export type Pose = { x: number; y: number; scale: number; phase: number; isTalking: boolean }

const INK = '#2a1c24'

const HAIRCUTS = {
  long: {
    back: (hair: string) =>
      shape(
        'M0-138C-96-138-122-60-120 20C-118 90-150 130-132 186C-100 216 100 216 132 186C150 130 118 90 120 20C122-60 96-138 0-138Z',
        hair,
      ),
    front: (hair: string) =>
      shape(
        'M-92 6C-104-90-52-128 4-126C70-126 102-76 92 6C80-36 50-52 26-84C0-52-66-50-92 6Z',
        hair,
      ),
  },
  curls: {
    back: (hair: string) =>
      disc(0, -36, 112, hair) +
      repeated(11, (index) => {
        const angle = 2.5 + index * 0.443
        return disc(104 * Math.cos(angle), 88 * Math.sin(angle) - 30, 40, hair)
      }),
    front: (hair: string) =>
      repeated(7, (index) => disc((index - 3) * 26, -100 + (index - 3) ** 2 * 4.4, 27, hair)),
  },
  bob: {
    back: (hair: string) =>
      shape(
        'M0-136C-92-136-118-60-118 20C-118 70-112 112-76 116H76C112 112 118 70 118 20C118-60 92-136 0-136Z',
        hair,
      ),
    front: (hair: string) =>
      shape('M-92 10C-104-90-56-126 0-126C56-126 104-90 92 10L76-52C30-62-30-62-76-52Z', hair),
  },
  short: {
    back: (hair: string) => oval(0, -52, 95, 74, hair),
    front: (hair: string) =>
      shape(
        'M-88-6C-106-70-84-112-50-120C-30-152 50-152 74-116C104-100 98-48 88-6C80-28 78-50 66-68C24-58-28-62-58-78C-76-58-80-30-88-6Z',
        hair,
      ),
  },
}

const ACCESSORIES = {
  earrings: () => paired(line('M88 34a13 15 0 1 0 1 0', '#f6c453', 4)),
  glasses: () => paired(line('M10-12C10-30 62-32 64-12C66 22 12 24 10-12H0M64-12L86-16', INK, 4)),
  beard: (hair: string) =>
    shape(
      'M-85 14C-84 84-44 122 0 122C44 122 84 84 85 14C74 52 60 62 46 70C38 96-38 96-46 70C-60 62-74 52-85 14Z',
      hair,
    ),
  headphones: () =>
    line('M-104-10C-116-178 116-178 104-10', '#f4f1ff', 14) +
    paired(box([82, -40, 36, 88], '#f4f1ff', 18), box([80, -30, 14, 68], '#3b3566', 7)),
}

export const PEOPLE = {
  ines: {
    skin: '#e9b08c',
    shade: '#cf8f6c',
    lips: '#c2504f',
    hair: '#3d2320',
    cut: 'long',
    top: '#fff6e8',
    jacket: '#e4572e',
    wears: 'earrings',
    voice: 'slt',
  },
  theo: {
    skin: '#f5c9a8',
    shade: '#dfa783',
    lips: '#c9776b',
    hair: '#7a4528',
    cut: 'short',
    top: '#f2b134',
    wears: 'glasses',
    voice: 'awb',
  },
  amara: {
    skin: '#a5683f',
    shade: '#86502e',
    lips: '#7d3030',
    hair: '#20141a',
    cut: 'curls',
    top: '#f7b733',
    wears: 'earrings',
    voice: 'slt',
  },
  jonas: {
    skin: '#cf9468',
    shade: '#b2764d',
    lips: '#a55648',
    hair: '#2b1e1e',
    cut: 'short',
    top: '#24364a',
    jacket: '#2f7f86',
    wears: 'beard',
    voice: 'rms',
  },
  mei: {
    skin: '#f7d2b4',
    shade: '#e2ae8c',
    lips: '#d65a6a',
    hair: '#241c3a',
    cut: 'bob',
    top: '#ff7aa2',
    wears: 'headphones',
    voice: 'slt',
  },
  kofi: {
    skin: '#8f5a38',
    shade: '#734428',
    lips: '#6b302c',
    hair: '#1b1216',
    cut: 'short',
    top: '#4cd4b0',
    wears: 'headphones',
    voice: 'rms',
  },
} satisfies Record<string, Person>

export type PersonId = keyof typeof PEOPLE

/** A head that keeps its place would be taken for a picture on the wall. */
const swayOf = ({ phase }: Pose, time: number) => ({
  x: 11 * swing(time, 1, phase),
  y: 4 * swing(time, 3, phase),
})

/** From the brows to the chin, as a detector frames a face. */
export function faceAreaOf(pose: Pose, time: number): Area {
  const sway = swayOf(pose, time)
  const { x, y, scale } = pose
  return [x + (sway.x - 90) * scale, y + (sway.y - 72) * scale, 180 * scale, 180 * scale]
}

export function personOf(id: PersonId, pose: Pose, time: number): string {
  const person: Person = PEOPLE[id]
  const { back, front } = HAIRCUTS[person.cut]
  const sway = swayOf(pose, time)
  const head = `translate(${sway.x} ${sway.y}) rotate(${2.5 * swing(time, 1, pose.phase + 0.8)} 0 90)`
  const accessory = person.wears ? ACCESSORIES[person.wears](person.hair) : ''
  return placed(
    pose.x,
    pose.y,
    pose.scale,
    group(head, back(person.hair)),
    group(`translate(${sway.x / 2} ${sway.y / 3})`, bodyOf(person)),
    group(head, faceOf(person, pose, time), front(person.hair), accessory),
  )
}

function bodyOf({ skin, shade, top, jacket }: Person): string {
  const side = 'M52 146C90 166 150 168 176 214C204 270 214 420 220 620H70C84 400 78 250 52 146Z'
  return [
    paired(shape('M-1 150H48C90 168 148 170 172 214C200 270 210 420 216 620H-1Z', top)),
    shape('M-36 70V136C-38 146-44 150-50 152C-40 206 40 206 50 152C44 150 38 146 36 136V70Z', skin),
    shape('M-36 70V116C-16 142 20 140 36 122V70Z', shade),
    line('M-52 154C-40 210 40 210 52 154', tint(INK, 0.12), 9),
    jacket
      ? paired(
          shape(side, jacket),
          shape('M50 142L104 176L98 214L116 232L78 300Z', tint('#ffffff', 0.2)),
        )
      : '',
    paired(line('M138 320C146 400 146 500 144 620', tint(INK, 0.14), 6)),
  ].join('')
}

function faceOf({ skin, shade, lips, hair }: Person, pose: Pose, time: number): string {
  const isBlinking = swing(time, 1, pose.phase + 2.6) > 0.995
  const brow = -38 - (pose.isTalking ? 3 * Math.max(0, swing(time, 2)) : 0)
  const eye = isBlinking
    ? line('M21-6Q36 3 52-6', INK, 4)
    : shape('M19-5C24-21 48-22 54-6C46 5 28 5 19-5Z', '#ffffff') +
      disc(36, -8, 9.5, '#3a241c') +
      line('M19-6C24-20 48-22 55-7', INK, 4)
  const gap = pose.isTalking ? 5 + 15 * Math.abs(swing(time, 7, 1) * swing(time, 3, 0.9)) : 3
  return [
    paired(oval(85, 10, 14, 22, shade)),
    shape(
      'M0-112C56-112 86-72 86-10C86 60 48 108 0 108C-48 108-86 60-86-10C-86-72-56-112 0-112Z',
      skin,
    ),
    shape('M60-88C78-70 86-44 86-10C86 60 48 108 0 108C52 84 84 10 60-88Z', tint(shade, 0.45)),
    paired(
      oval(37, -11, 25, 17, tint(shade, 0.4)),
      oval(52, 34, 19, 13, tint('#f0605d', 0.22)),
      eye,
      line(`M19 ${brow + 2}Q38 ${brow - 8} 58 ${brow + 4}`, hair, 7),
    ),
    isBlinking ? '' : disc(39, -11, 2.8, '#ffffff') + disc(-33, -11, 2.8, '#ffffff'),
    shape('M4-8C6 10 18 22 15 31C8 39-8 39-15 31C0 32 8 26 4-8Z', shade),
    `<path d="M-28 56Q0 61 28 56C20 ${66 + gap} -20 ${66 + gap} -28 56Z" fill="#4a1620" stroke="${lips}" stroke-width="6" stroke-linejoin="round"/>`,
    shape('M-23 59Q0 63 23 59Q0 74-23 59Z', '#ffffff'),
  ].join('')
}
