import { networkInterfaces } from 'node:os';

export const PORT = Number(process.env.PORT || 4600);

/** Where a phone, an emulator or a wall tablet of the same network finds this machine. */
export function addressForPhones(port: number | string): string | undefined {
  const found = Object.values(networkInterfaces())
    .flatMap((addresses) => addresses ?? [])
    .find(({ family, internal }) => family === 'IPv4' && !internal);
  return found && `http://${found.address}:${port}`;
}
