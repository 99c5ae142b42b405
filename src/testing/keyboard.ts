import { act } from '@testing-library/react-native';
import { DeviceEventEmitter } from 'react-native';

/** Opens the phone's keyboard as high as that, or closes it. */
export const moveKeyboard = (height: number) =>
  act(async () => {
    const name = height ? 'keyboardDidShow' : 'keyboardDidHide';
    DeviceEventEmitter.emit(name, { endCoordinates: { height, screenY: 844 - height } });
  });
