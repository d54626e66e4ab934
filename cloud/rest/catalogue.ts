import type { Route } from '../api.ts';
import { CATALOGUE, CATEGORIES, productName } from '../catalogue.ts';
import type { CatalogueProduct } from '../catalogue.ts';
import { kindOf } from '../devices/kinds.ts';
import { missing } from '../replies.ts';
import { requireBrand } from './start.ts';

function summary(product: CatalogueProduct, origin: string) {
  const { picture } = kindOf(product.uiType);
  return {
    pk: product.pk,
    name: productName(product),
    product_pic: `${origin}/media/products/${picture}.png`,
  };
}

function detail(product: CatalogueProduct, origin: string) {
  const { description, tutorial, registration } = product;
  return {
    ...summary(product, origin),
    description_text_1: description[0],
    description_text_2: description[1],
    description_video_1: '',
    description_video_2: '',
    tutorial_text_1: tutorial[0],
    tutorial_text_2: tutorial[1],
    tutorial_video_1: '',
    tutorial_video_2: '',
    registration_text_1: registration[0],
    registration_text_2: registration[1],
    registration_file_1: `${origin}/media/setup.png`,
    firmware: { local_url: `${origin}/ap/${product.pk}`, ssid_prefix: 'Orivan-' },
  };
}

export const CATALOGUE_ROUTES: readonly Route[] = [
  {
    method: 'GET',
    path: 'category/list/$',
    answer({ cloud, word, origin }) {
      requireBrand(cloud, word);
      return CATEGORIES.map(({ pk, name, picture }) => ({
        pk,
        name,
        category_pic: `${origin}/media/categories/${picture}.png`,
      }));
    },
  },
  {
    method: 'GET',
    path: 'product/list/$/#',
    answer({ cloud, word, pk, origin }) {
      requireBrand(cloud, word);
      if (!CATEGORIES.some((category) => category.pk === pk)) throw missing();
      return CATALOGUE.filter(({ category }) => category === pk).map((product) =>
        summary(product, origin),
      );
    },
  },
  {
    method: 'GET',
    path: 'product/detail/#',
    answer({ pk, origin }) {
      const product = CATALOGUE.find((entry) => entry.pk === pk);
      if (!product) throw missing('This product is no longer sold.');
      return detail(product, origin);
    },
  },
];
