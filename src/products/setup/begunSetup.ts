import * as v from 'valibot';
import { sameID } from '../../core/model/records';
import type { RouteParams } from '../../core/routes';
import { selectedFamilyStore } from '../../core/storage/selectedFamilyStore';
import { type ProductDetailRecord, readProductDetail } from '../catalogue/catalogueRecords';
import type { Progress, SetupWizard } from './setupWizard';

type Params = RouteParams['ProductSetup'];

export interface BegunSetup {
  product: ProductDetailRecord;
  progress: Progress;
}

const schema = v.object({
  product: v.record(v.string(), v.unknown()),
  progress: v.object({
    current: v.number(),
    moduleInfo: v.record(v.string(), v.unknown()),
    firmwareType: v.picklist(['mqtt', 'legacy']),
    regID: v.string(),
    ssid: v.string(),
  }),
});

/**
 * Keeps what the set-up needs to go on where Android may end the app: on the network of the device,
 * from which the service is out of reach. Returns the function that ends this.
 */
export function keepSetup(
  { productPK, familyPK }: Params,
  product: ProductDetailRecord,
  wizard: SetupWizard,
): () => void {
  return wizard.subscribe(() => {
    const { current, moduleInfo, firmwareType, regID, ssid } = wizard.getSnapshot();
    const progress = { current, moduleInfo, firmwareType, regID, ssid };
    // Before the phone leaves its own network the catalogue is there to begin again.
    if (current === 0) void selectedFamilyStore.removeSetup();
    else void selectedFamilyStore.keepSetup({ productPK, familyPK, product, progress });
  });
}

/** Where the set-up of such a device for that home was when the app ended; null for a new one. */
export async function readBegunSetup({ productPK, familyPK }: Params): Promise<BegunSetup | null> {
  const kept = await selectedFamilyStore.getSetup();
  if (!sameID(kept?.productPK, productPK) || !sameID(kept?.familyPK, familyPK)) return null;
  const { success, output } = v.safeParse(schema, kept);
  if (!success) return null;
  return { product: readProductDetail(productPK, output.product), progress: output.progress };
}
