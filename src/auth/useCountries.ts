import { useEffect } from 'react';
import { countryApi } from '../core/api/endpoints/countryApi';
import type { ApiResourceState } from '../core/api/resourceStates';
import { useApiResource } from '../core/api/useApiResource';
import { isList } from '../core/model/records';
import { i18n } from '../i18n/i18n';
import { isCountry } from '../ui/form/country';
import type { AppRequestStateProps, RequestState } from '../ui/state/AppRequestState';

/** Whatever is not named here is on its way. */
const WAITING: Partial<Record<ApiResourceState, RequestState>> = {
  error: 'error',
  permission: 'permission',
  empty: 'empty',
};

/** The countries to choose from, never none; until they are there, what to show in their place. */
export function useCountries() {
  const { data, status, errorMessage, request, retry } = useApiResource(countryApi.getCountryList, {
    validate: isList,
    isEmpty: (list) => !list.some(isCountry),
  });
  useEffect(() => void request(), [request]);

  const state = WAITING[status] ?? 'loading';
  const waiting: AppRequestStateProps = {
    state,
    message: state === 'empty' ? i18n.t('requestState.countriesEmpty') : errorMessage,
    onRetry: state === 'loading' ? undefined : () => void retry(),
  };
  // An odd entry closes the way in for nobody.
  const countries = data?.filter(isCountry);
  return { countries: countries?.length ? countries : null, waiting };
}
