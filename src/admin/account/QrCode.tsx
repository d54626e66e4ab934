import encodeQR from 'qr';
import type { Ref } from 'react';
import Svg, { Image, Path, Rect } from 'react-native-svg';

interface Props {
  text: string;
  size: number;
  /** Stands in the middle: an address, or a `data:` text where the drawing is exported. */
  logo?: string | null;
  ref?: Ref<Svg>;
}

/** Share of the width that the logo hides; the code repairs up to 30 % of itself. */
const LOGO = 0.2;

export function QrCode({ text, size, logo, ref }: Props) {
  const modules = encodeQR(text, 'raw', { ecc: 'high', border: 2 });
  const count = modules.length;
  const dots = modules.flatMap((line, y) =>
    line.flatMap((isDark, x) => (isDark ? [`M${x} ${y}h1v1h-1z`] : [])),
  );
  const width = count * LOGO;
  const place = (count - width) / 2;
  return (
    <Svg ref={ref} width={size} height={size} viewBox={`0 0 ${count} ${count}`}>
      <Rect width={count} height={count} fill="white" />
      <Path d={dots.join('')} fill="black" />
      {logo ? (
        <>
          <Rect x={place} y={place} width={width} height={width} fill="white" />
          <Image x={place} y={place} width={width} height={width} href={logo} />
        </>
      ) : null}
    </Svg>
  );
}
