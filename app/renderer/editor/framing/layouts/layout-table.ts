/** Left, top, width and height. */
export type LayoutRectangle = readonly [number, number, number, number]

/**
 * One part of a layout: the box says where it lies on the canvas, the region which part of the
 * source fills it. Their shapes have to agree once the region is scaled to a 16:9 picture. The
 * first shot of layout 5 takes 0.2991 × 1920 ≈ 574 by 0.4727 × 1080 ≈ 511 pixels, a ratio of
 * 1.125, the same as its box of 1080 by 960. A new box therefore needs a region of matching shape.
 */
export type LayoutShot = {
  id: string
  /** In pixels of the layout canvas. */
  box: LayoutRectangle
  /** In fractions of a 16:9 source; without one the shot shows the middle of the picture. */
  region?: LayoutRectangle
  /**
   * Decides which figure the thumbnail draws in this shot: a person when set, a landscape when
   * absent.
   */
  showsFace?: boolean
}

/**
 * A template for framing a clip. Where boxes overlap, the later shot lies on top: in layout 1 the
 * square from 100 to 640 covers the upper part of the shot that begins at 370. Stacked layouts
 * must list their shots from top to bottom with each box starting where the previous one ends,
 * because boundaries are matched to shots by index. The number of shots counts as well: a clip
 * whose placements differ in number is no longer taken to have this layout.
 */
export type FramingLayout = {
  id: string
  /** In drawing order. */
  shots: readonly LayoutShot[]
  /** The radius of the blurred copy that fills what the shots leave free. */
  backgroundBlur?: number
  /** The shots are bands of full width, whose boundaries can move. */
  stacked?: boolean
  /** Lighter layouts are offered first, those without a weight last. */
  weight?: number
}

/**
 * The space in which the boxes are measured, not the size of the project's display. Boundaries are
 * stored as fractions of its height, so a band that starts at 960 has the split 0.5 and can be
 * carried over to a display of 1280, where it starts at 640.
 */
export const LAYOUT_CANVAS = { width: 1080, height: 1920 }

/**
 * Shots are declared without ids, which the table derives from the layout's id and the position
 * counted from 1, such as 5_2 for the second shot of layout 5. Stored regions are matched by these
 * ids, so inserting or reordering shots hands a remembered region to a different shot.
 */
type DeclaredLayout = Omit<FramingLayout, 'shots'> & { shots: Omit<LayoutShot, 'id'>[] }

/**
 * The layout ids link clips and stored preferences to their entries here, so a changed id cuts
 * both off from their layout. The order of entries matters too: the offered list sorts by weight
 * with a stable sort, so layouts without a weight keep the order they have here. Layout 2, the
 * only one with a weight, comes first and is followed by 1, 3, 4 and so on.
 */
const DECLARED: DeclaredLayout[] = [
  {
    id: '1',
    backgroundBlur: 30,
    shots: [
      {
        box: [0, 370, 1080, 1550],
        region: [
          0.013989353867881693, 0.025043748150645306, 0.26040318106158683, 0.6644031780172174,
        ],
      },
      {
        box: [270, 100, 540, 540],
        region: [0.36224772601173566, 0.062849953808936, 0.2636722094254922, 0.4687505945342083],
        showsFace: true,
      },
    ],
  },
  { id: '2', weight: 0, shots: [{ box: [0, 0, 1080, 1920] }] },
  {
    id: '3',
    stacked: true,
    shots: [
      {
        box: [0, 0, 1080, 607.5],
        region: [
          0.033357432284748724, 0.060197598214765495, 0.31097735259007686, 0.3109773525900769,
        ],
        showsFace: true,
      },
      {
        box: [0, 607.5, 1080, 1312.5],
        region: [
          0.37156413403500516, 0.058529734164795344, 0.25394690384518387, 0.5486507181840392,
        ],
      },
    ],
  },
  {
    id: '4',
    stacked: true,
    shots: [
      {
        box: [0, 0, 1080, 1312.5],
        region: [
          0.35404394976209286, 0.049131190166108105, 0.22058947156043512, 0.4765821916429154,
        ],
      },
      {
        box: [0, 1312.5, 1080, 607.5],
        region: [
          0.030482236831043917, 0.04740475456527423, 0.28300015131899725, 0.28300015131899725,
        ],
        showsFace: true,
      },
    ],
  },
  {
    id: '5',
    stacked: true,
    shots: [
      {
        box: [0, 0, 1080, 960],
        region: [
          0.025044975368629884, 0.026195603995765204, 0.29914084436000465, 0.47271639602568627,
        ],
        showsFace: true,
      },
      {
        box: [0, 960, 1080, 960],
        region: [0.3391073524219446, 0.025876534268555438, 0.35401920069943, 0.5594377492534203],
      },
    ],
  },
  {
    id: '6',
    stacked: true,
    shots: [
      {
        box: [0, 0, 1080, 640],
        region: [
          0.015295996771861397, 0.028463086220960793, 0.35724733930763153, 0.37635933688375994,
        ],
        showsFace: true,
      },
      {
        box: [0, 640, 1080, 640],
        region: [0.17889268120449922, 0.4449215409467, 0.38737663298417874, 0.408100485777571],
      },
      {
        box: [0, 1280, 1080, 640],
        region: [0.5973519848008474, 0.5715311857624735, 0.38307244817324343, 0.40356603593559803],
      },
    ],
  },
  {
    id: '7',
    stacked: true,
    shots: [
      {
        box: [0, 0, 1080, 760],
        region: [0.03101487970139718, 0.05733480001616576, 0.2485666728315147, 0.3109640680690554],
        showsFace: true,
      },
      {
        box: [0, 760, 1080, 760],
        region: [0.3264250718765237, 0.05659038439357486, 0.38737663298417874, 0.4846193268608656],
      },
      {
        box: [0, 1520, 1080, 400],
        region: [0.02725409822284246, 0.6891145444722607, 0.423962203877129, 0.27915206839646356],
      },
    ],
  },
  {
    id: '8',
    stacked: true,
    shots: [
      {
        box: [0, 0, 1080, 480],
        region: [0.029406190628310114, 0.05089356851568208, 0.4304184810935319, 0.3400837381479758],
        showsFace: true,
      },
      {
        box: [0, 480, 1080, 480],
        region: [0.5695813844006927, 0.12245770235532662, 0.39598500260604935, 0.3128770390961378],
      },
      {
        box: [0, 960, 1080, 480],
        region: [0.03371037543924542, 0.5304089804941666, 0.417505926660726, 0.3298812260035366],
      },
      {
        box: [0, 1440, 1080, 480],
        region: [0.5466314709887856, 0.6199335884160899, 0.42719034248533044, 0.33753311011186604],
      },
    ],
  },
  { id: '9', backgroundBlur: 30, shots: [{ box: [0, 420, 1080, 1080], showsFace: true }] },
  {
    id: '10',
    backgroundBlur: 30,
    shots: [
      {
        box: [0, 607.5, 1080, 607.5],
        region: [0.22955078433680245, 0.06456241032998566, 0.538023101366915, 0.5375418460066954],
        showsFace: true,
      },
    ],
  },
  {
    id: '11',
    backgroundBlur: 30,
    shots: [
      { box: [0, 960, 1080, 607.5], region: [0.025, 0.2, 0.5625, 0.5625] },
      { box: [270, 150, 540, 540], region: [0.725, 0.1, 0.225, 0.4], showsFace: true },
    ],
  },
  {
    id: '12',
    backgroundBlur: 30,
    shots: [
      { box: [0, 900, 1080, 810], region: [0.025, 0.1, 0.5625, 0.75] },
      { box: [270, 150, 540, 540], region: [0.725, 0.1, 0.225, 0.4], showsFace: true },
    ],
  },
  {
    id: '13',
    backgroundBlur: 30,
    shots: [
      { box: [0, 960, 1080, 607.5], region: [0.025, 0.25, 0.5, 0.5] },
      { box: [0, 150, 540, 540], region: [0.575, 0.1, 0.175, 0.3111111111111111], showsFace: true },
      { box: [540, 150, 540, 540], region: [0.8, 0.1, 0.175, 0.3111111111111111], showsFace: true },
    ],
  },
  {
    id: '14',
    shots: [
      { box: [0, 0, 1080, 960], region: [0.025, 0.1, 0.4, 0.6320987654320988] },
      { box: [0, 960, 540, 960], region: [0.475, 0.1, 0.2, 0.6320987654320988], showsFace: true },
      { box: [540, 960, 540, 960], region: [0.775, 0.1, 0.2, 0.6320987654320988], showsFace: true },
    ],
  },
  {
    id: '15',
    shots: [
      { box: [0, 0, 540, 960], region: [0.025, 0.1, 0.2, 0.6320987654320988], showsFace: true },
      { box: [540, 0, 540, 960], region: [0.275, 0.1, 0.2, 0.6320987654320988], showsFace: true },
      { box: [0, 960, 540, 960], region: [0.525, 0.1, 0.2, 0.6320987654320988], showsFace: true },
      { box: [540, 960, 540, 960], region: [0.775, 0.1, 0.2, 0.6320987654320988], showsFace: true },
    ],
  },
  {
    id: '16',
    backgroundBlur: 30,
    shots: [
      { box: [0, 900, 1080, 810], region: [0.025, 0.15, 0.5, 0.6666666666666666] },
      { box: [0, 150, 540, 540], region: [0.575, 0.1, 0.175, 0.3111111111111111], showsFace: true },
      { box: [540, 150, 540, 540], region: [0.8, 0.1, 0.175, 0.3111111111111111], showsFace: true },
    ],
  },
]

/** The sixteen layouts in the order of their ids. */
const LAYOUT_TABLE: readonly FramingLayout[] = DECLARED.map((layout) => ({
  ...layout,
  shots: layout.shots.map((shot, index) => ({ id: `${layout.id}_${index + 1}`, ...shot })),
}))

/** In the order in which they are offered. */
export const framingLayouts: readonly FramingLayout[] = LAYOUT_TABLE.toSorted(
  (a, b) => (a.weight ?? Number.MAX_VALUE) - (b.weight ?? Number.MAX_VALUE),
)

/**
 * Gives undefined both for a missing id, as on a clip without a layout, and for an id that the
 * table does not hold, so callers can pass a clip's preset id unchecked but have to handle the
 * empty result.
 */
export function framingLayoutById(id: string | undefined): FramingLayout | undefined {
  return LAYOUT_TABLE.find((layout) => layout.id === id)
}
