import type { Route } from '../api.ts';
import { CATALOGUE, CATEGORIES } from '../catalogue.ts';
import type { CatalogueProduct } from '../catalogue.ts';
import { missing } from '../replies.ts';
import { address } from '../views.ts';
import { productOf } from '../world.ts';
import type { World } from '../world.ts';
import { requireBrand } from './start.ts';

function summary(world: World, { pk, uiType }: CatalogueProduct, origin: string) {
  const { name, picture } = productOf(world, uiType);
  return { pk, name, product_pic: address(origin, picture) };
}

function detail(world: World, product: CatalogueProduct, origin: string) {
  const description = product.description.map(world.say);
  const tutorial = product.tutorial.map(world.say);
  const registration = product.registration.map(world.say);
  return {
    ...summary(world, product, origin),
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
        name: cloud.world.say(name),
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
        summary(cloud.world, product, origin),
      );
    },
  },
  {
    method: 'GET',
    path: 'product/detail/#',
    answer({ cloud, pk, origin }) {
      const product = CATALOGUE.find((entry) => entry.pk === pk);
      if (!product) throw missing('This product is no longer sold.');
      return detail(cloud.world, product, origin);
    },
  },
];
