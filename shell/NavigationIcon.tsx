import { View } from 'react-native';
import Svg, { Path } from 'react-native-svg';

/**
 * The navigation icons, 24 by 24. Each has an outline and, optionally, details inside it. They match the line style of the app's
 * icon font, which lacks half of these icons.
 */
const ICON_PATHS = {
  grid: ['M3 3h7v7H3zM14 3h7v7h-7zM14 14h7v7h-7zM3 14h7v7H3z'],
  people: [
    'M5 7a4 4 0 1 0 8 0a4 4 0 1 0-8 0zM1 21v-2a4 4 0 0 1 4-4h8a4 4 0 0 1 4 4v2zM16 3.13a4 4 0 0 1 0 7.75M23 21v-2a4 4 0 0 0-3-3.87',
  ],
  shieldTick: ['M12 22s8-4 8-10V5l-8-3-8 3v7c0 6 8 10 8 10z', 'M8.5 11.5l2.5 2.5 4.5-4.5'],
  key: [
    'M21 2l-2 2m-7.61 7.61a5.5 5.5 0 1 1-7.78 7.78 5.5 5.5 0 0 1 7.78-7.78zm0 0L15.5 7.5m0 0l3 3L22 7l-3-3m-3.5 3.5L19 4',
  ],
  clipboardList: [
    'M16 4h2a2 2 0 0 1 2 2v14a2 2 0 0 1-2 2H6a2 2 0 0 1-2-2V6a2 2 0 0 1 2-2h2M9 2h6a1 1 0 0 1 1 1v2a1 1 0 0 1-1 1H9a1 1 0 0 1-1-1V3a1 1 0 0 1 1-1z',
    'M12 11h4M12 16h4M8 11h.01M8 16h.01',
  ],
  folderBoard: [
    'M22 19a2 2 0 0 1-2 2H4a2 2 0 0 1-2-2V5a2 2 0 0 1 2-2h5l2 3h9a2 2 0 0 1 2 2z',
    'M8 10.5v6M12 10.5v3M16 10.5v4.5',
  ],
  bubble: ['M21 15a2 2 0 0 1-2 2H7l-4 4V5a2 2 0 0 1 2-2h14a2 2 0 0 1 2 2z'],
  bubbleText: ['M21 15a2 2 0 0 1-2 2H7l-4 4V5a2 2 0 0 1 2-2h14a2 2 0 0 1 2 2z', 'M8 8h8M8 12h5'],
  bubbleWarning: ['M21 15a2 2 0 0 1-2 2H7l-4 4V5a2 2 0 0 1 2-2h14a2 2 0 0 1 2 2z', 'M12 6.5v3.5M12 13.5h.01'],
  document: ['M14 2H6a2 2 0 0 0-2 2v16a2 2 0 0 0 2 2h12a2 2 0 0 0 2-2V8z', 'M14 2v6h6'],
  documentText: [
    'M14 2H6a2 2 0 0 0-2 2v16a2 2 0 0 0 2 2h12a2 2 0 0 0 2-2V8z',
    'M14 2v6h6M16 13H8M16 17H8M10 9H8',
  ],
  receipt: [
    'M4 2v20l2.67-1.5L9.33 22 12 20.5l2.67 1.5 2.66-1.5L20 22V2l-2.67 1.5L14.67 2 12 3.5 9.33 2 6.67 3.5z',
    'M8 8.5h8M8 12.5h8M8 16.5h4',
  ],
  bell: ['M18 8A6 6 0 0 0 6 8c0 7-3 9-3 9h18s-3-2-3-9M13.73 21a2 2 0 0 1-3.46 0'],
  bellDot: [
    'M13.4 2.16A6 6 0 0 0 6 8c0 7-3 9-3 9h18s-2-1.33-2.7-5.6M13.73 21a2 2 0 0 1-3.46 0',
    'M16.5 6a2 2 0 1 0 4 0a2 2 0 1 0-4 0z',
  ],
  house: ['M3 9l9-7 9 7v11a2 2 0 0 1-2 2H5a2 2 0 0 1-2-2z', 'M9 22V13h6v9'],
  calendar: [
    'M5 4h14a2 2 0 0 1 2 2v14a2 2 0 0 1-2 2H5a2 2 0 0 1-2-2V6a2 2 0 0 1 2-2z',
    'M16 2v4M8 2v4M3 10h18',
  ],
  calendarClock: [
    'M21 8V6a2 2 0 0 0-2-2H5a2 2 0 0 0-2 2v14a2 2 0 0 0 2 2h3.5M16 2v4M8 2v4M3 10h5.5M10.5 16a6 6 0 1 0 12 0a6 6 0 1 0-12 0z',
    'M16.5 13.2V16l1.8 1.3',
  ],
  circle: ['M2 12a10 10 0 1 0 20 0a10 10 0 1 0-20 0z'],
} satisfies Record<string, [outline: string, details?: string]>;

export type NavigationIconName = keyof typeof ICON_PATHS;

export interface NavigationIconProps {
  name: NavigationIconName;
  size: number;
  color: string;
  /** The background colour behind the icon. If set, the icon is filled, and the details inside it are drawn in this colour. */
  filledOn?: string;
}

export function NavigationIcon({ name, size, color, filledOn }: NavigationIconProps) {
  const [outline, details]: readonly string[] = ICON_PATHS[name];
  const line = { strokeWidth: 2, strokeLinecap: 'round', strokeLinejoin: 'round' } as const;
  return (
    <View aria-hidden importantForAccessibility="no-hide-descendants" style={{ width: size, height: size }}>
      <Svg width={size} height={size} viewBox="0 0 24 24" fill="none">
        <Path d={outline} stroke={color} fill={filledOn ? color : 'none'} {...line} />
        {details ? <Path d={details} stroke={filledOn ?? color} {...line} /> : null}
      </Svg>
    </View>
  );
}
