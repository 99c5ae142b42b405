import { View } from 'react-native';
import { MdiIcon } from '../MdiIcon';
import type { CropBox } from './cropBox';
import { draggable, useRectDrag } from './useRectDrag';

const LABEL = 'کشیدن کادر برش برای جابه‌جایی';

type CropMoveAreaProps = {
  /** In points, within the crop area. */
  rect: CropBox;
  /** `start` is the rectangle as it was when the touch began; `dx` and `dy` are the way since then. */
  onMove: (start: CropBox, dx: number, dy: number) => void;
  testID?: string;
};

/** The inside of a crop frame: dragging it moves the frame. */
export function CropMoveArea({ rect, onMove, testID }: CropMoveAreaProps) {
  const drag = useRectDrag(rect, onMove);
  return (
    <View
      testID={testID}
      accessible
      aria-label={LABEL}
      {...drag}
      style={[
        draggable,
        {
          position: 'absolute',
          left: rect.x,
          top: rect.y,
          width: rect.w,
          height: rect.h,
          alignItems: 'center',
          justifyContent: 'center',
        },
      ]}
    >
      <View
        style={{
          width: 36,
          height: 36,
          alignItems: 'center',
          justifyContent: 'center',
          borderRadius: 18,
          backgroundColor: 'rgba(0, 0, 0, 0.35)',
          pointerEvents: 'none',
        }}
      >
        <MdiIcon name="cursor-move" size={20} color="#ffffff" />
      </View>
    </View>
  );
}
