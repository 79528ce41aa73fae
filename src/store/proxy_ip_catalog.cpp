/*
 * Turns the store's JSON about IP services into choices, and a selection back into a request.
 * readSolvaProxyServices finds the services that can be ordered; a ProxyIpCatalog then holds the
 * choices of one of them. While the buyer chooses, choose resets what depended on the former
 * choice and locations filters the places. requestFor checks the result twice: against the fixed
 * rules in canonicalProxyRequest, and then against this catalog. Bad data throws FormatError, but
 * faulty places, or periods of a country after the first, only leave their own lists empty.
 */
#include "proxy_ip_catalog.h"

#include "solva_fields.h"

namespace {

// The helpers below judge a service by the beginning or end of its id, so a new id must fit their
// patterns as well as stand here.
bool isProxyService(const QString &id) {
  static const QStringList ids{"rotating-residential",   "rotating-mobile",         "static-residential-ipv4",
                               "static-datacenter-ipv4", "static-residential-ipv6", "static-datacenter-ipv6",
                               "dedicated-mobile"};
  return ids.contains(id);
}

bool isProxyPlan(const QString &id) {
  static const QStringList ids{"basic", "standard", "premium", "dedicated"};
  return ids.contains(id);
}

bool isCountry(const QString &code) {
  // Only two ASCII capitals pass: "US" does, "us" and "USA" don't.
  return code.size() == 2 && std::ranges::all_of(code, [](QChar letter) { return letter >= u'A' && letter <= u'Z'; });
}

// Null if any of the keys is missing.
const Json &at(const Json &document, std::initializer_list<const char *> keys) {
  // The result refers into the document or to this shared null, so the document must outlive it. A
  // step through something that isn't an object counts as a missing key.
  static const Json none;
  const Json *found = &document;
  for (const char *key : keys) {
    if (!found->is_object()) return none;
    const auto member = found->find(key);
    if (member == found->end()) return none;
    found = &*member;
  }
  return *found;
}

bool isAvailable(const Json &mark) {
  // A count may come as text: "5" is available, "0" isn't, and neither is text that is no number,
  // since it converts to 0.
  if (mark.is_string()) return jsonToText(mark).toLongLong() > 0;
  // No mark at all means available. False, zero, lists and objects mean sold out.
  return mark.is_null() || mark == true || (mark.is_number() && mark > 0);
}

// An ordered object is searched entry by entry, which takes too long for every city.
QSet<QString> keysWhere(const Json &marks, bool (*holds)(const Json &mark)) {
  QSet<QString> keys;
  if (marks.is_object())
    for (const auto &[key, mark] : marks.items())
      if (holds(mark)) keys << QString::fromStdString(key);
  return keys;
}

// Marks that are missing or no object give an empty set, so nothing is sold out then.
QSet<QString> soldOutIn(const Json &marks) {
  return keysWhere(marks, [](const Json &mark) { return !isAvailable(mark); });
}
// Stricter than soldOutIn: only a plain true opens something, not 1 or "true". Missing marks open
// nothing.
QSet<QString> openIn(const Json &marks) {
  return keysWhere(marks, [](const Json &mark) { return mark == true; });
}

// A missing list is an empty one, but a list of the wrong type or above the limit throws.
const Json &listOfAtMost(const Json &list, size_t most, const char *fault) {
  static const Json none = Json::array();
  if (list.is_null()) return none;
  requireSolva(list.is_array() && list.size() <= most, fault);
  return list;
}

SolvaProxyOption readOption(const Json &json) {
  const Json &label = at(json, {"label"});
  return {.id = readProxyText(at(json, {"id"}), 128),
          .label = readProxyText(label.is_null() ? at(json, {"name"}) : label, 300)};
}

// What is wrong with a later choice must not stop the others.
template <class Read>
std::invoke_result_t<Read> readOrNothing(Read read) {
  // Only a FormatError is swallowed, and an empty result stands in for what was read. Other
  // exceptions pass through.
  try {
    return read();
  } catch (const FormatError &) {
    return {};
  }
}

}  // namespace

bool isRotatingProxy(const QString &serviceId) { return serviceId.startsWith("rotating-"); }
bool isPackagedProxy(const QString &serviceId) { return serviceId.endsWith("-ipv6"); }

static bool hasRegions(const QString &serviceId) { return serviceId == "static-residential-ipv4"; }
// Holds for the IPv4 service and for the packaged IPv6 one, so an ISP can go together with a
// package.
static bool hasIsps(const QString &serviceId) { return serviceId.startsWith("static-residential-"); }
static bool isDedicated(const QString &serviceId) { return serviceId == "dedicated-mobile"; }

static QList<SolvaProxyOption> readPlans(const Json &plans, const Json &marks) {
  requireSolva(plans.is_array(), "Invalid proxy plans");
  const QSet<QString> open = openIn(readProxyObject(marks));
  QList<SolvaProxyOption> found;
  for (const Json &entry : plans) {
    const SolvaProxyOption plan = readOption(entry);
    // An unknown plan, or one without an open mark, is left out without an error.
    if (isProxyPlan(plan.id) && open.contains(plan.id)) found << plan;
  }
  return found;
}

QList<SolvaProxyService> readSolvaProxyServices(const Json &document) {
  const auto marks = [&](const char *kind) { return readProxyObject(at(document, {"metadata", kind, "services"})); };
  const QSet<QString> orderable = openIn(marks("orderable")), visible = openIn(marks("visibility"));
  const Json availability = marks("availability");
  const Json &list = at(document, {"services"});
  requireSolva(list.is_array() && list.size() <= 100, "Invalid proxy services");

  QList<SolvaProxyService> services;
  for (const Json &entry : list) {
    SolvaProxyService service{.id = readProxyText(at(entry, {"id"}), 64)};
    // A service needs both marks, orderable and visible. Its plans and label are read only after
    // this, so faults in those of a skipped service do no harm.
    if (!isProxyService(service.id) || !orderable.contains(service.id) || !visible.contains(service.id)) continue;
    const Json &plans = at(entry, {"plans"});
    if (!plans.is_null()) {
      // The bytes of the id are a temporary that lives until the end of this statement, which is
      // long enough for the lookup.
      service.plans = readPlans(plans, at(availability, {service.id.toUtf8().constData(), "plans"}));
      // A service that lists plans but has none open can't be bought and is dropped. One that
      // lists no plans at all stays, with an empty list.
      if (service.plans.isEmpty()) continue;
    }
    service.label = readProxyText(at(entry, {"label"}), 300);
    for (const SolvaProxyService &other : services) requireSolva(other.id != service.id, "Duplicate proxy service");
    services << service;
  }
  return services;
}

// Builds a new object from known keys only, so whatever else the request holds falls away. A
// rotating service given a country, for instance, keeps just serviceId and traffic.
Json canonicalProxyRequest(const Json &request) {
  const auto member = [&](const char *key) -> const Json & { return at(request, {key}); };
  const QString service = readProxyText(member("serviceId"), 64);
  requireSolva(isProxyService(service), "Unsupported proxy service");
  if (isRotatingProxy(service)) return {{"serviceId", service}, {"traffic", readProxyInt(member("traffic"), 1, 1000)}};

  const QString country = readProxyText(member("country"), 2);
  requireSolva(isCountry(country), "Invalid proxy country");
  // The period may be an object or a bare length with periodUnit beside it, months if that is
  // missing. Thus a period of 3 alone becomes unit "months" and value 3.
  const Json &period = member("period");
  const int length = readProxyInt(period.is_object() ? at(period, {"value"}) : period, 1, 12);
  const Json unit = period.is_object() ? at(period, {"unit"}) : request.value("periodUnit", Json("months"));
  // Days are sold only for dedicated-mobile, and only 1 or 7 of them. Every other service must use
  // months, from 1 to 12.
  const bool isInDays = unit == "days" && isDedicated(service) && (length == 1 || length == 7);
  requireSolva(unit == "months" || isInDays, "Invalid proxy period");
  Json canonical{{"serviceId", service}, {"country", country}, {"period", {{"unit", unit}, {"value", length}}}};

  if (isPackagedProxy(service)) {
    // Going through the number gives each package a single spelling, whichever way it was written.
    canonical["packageId"] = QString::number(readProxyInt(member("packageId"), 1, 10000));
  } else {
    const QString plan = readProxyText(member("planId"), 32);
    // The plan "dedicated" goes only with dedicated-mobile, though that service may have the other
    // plans too.
    requireSolva(isProxyPlan(plan) && (plan != "dedicated" || isDedicated(service)), "Invalid proxy plan");
    canonical["planId"] = plan;
    canonical["quantity"] = readProxyInt(member("quantity"), 1, 1000);
  }
  for (const char *key : {"region", "city", "ispId"}) {
    const Json &place = member(key);
    // An empty place means any, and is left out of the request. It is skipped before the next
    // check, so a service without regions may still carry an empty region.
    if (place.is_null() || place == "") continue;
    requireSolva(key == QLatin1String("ispId") ? hasIsps(service) : hasRegions(service), "Invalid proxy option");
    canonical[key] = readProxyText(place, 128);
  }
  return canonical;
}

static QStringList readCountries(const Json &list, const Json &marks) {
  // Unlike packages and places, the countries must be there: a missing list throws.
  requireSolva(list.is_array() && list.size() <= 300, "Invalid proxy countries");
  const QSet<QString> soldOut = soldOutIn(marks);
  QStringList countries;
  for (const Json &entry : list) {
    const QString country = readProxyText(entry, 2);
    if (isCountry(country) && !soldOut.contains(country)) countries << country;
  }
  return countries;
}

// A country that has no marks of its own has all periods.
static QStringList readPeriods(const QString &serviceId, const Json &periods, const Json &marks) {
  QStringList found;
  // Days come before months, and choose takes the first period, so a service with open day periods
  // starts with one of those.
  for (const char *unit : {"days", "months"}) {
    const bool isInDays = unit == QLatin1String("days");
    const Json &lengths = at(readProxyObject(periods), {unit});
    if (!lengths.is_array() || (isInDays && !isDedicated(serviceId))) continue;
    const QSet<QString> open = openIn(at(marks, {unit}));
    for (const Json &entry : lengths) {
      const int length = readProxyInt(entry, 0, 10000);
      // Closed lengths are skipped before the range check: a closed 24 does no harm, while an open
      // 24 throws.
      if (!marks.is_null() && !open.contains(QString::number(length))) continue;
      requireSolva(length >= 1 && length <= 12, "Invalid proxy integer");
      // For dedicated-mobile with days 1, 3 and 7 and month 1, all open, the result is "days:1",
      // "days:7" and "months:1".
      if (!isInDays || length == 1 || length == 7) found << QString("%1:%2").arg(unit).arg(length);
    }
  }
  return found;
}

static QList<SolvaProxyOption> readPackages(const Json &list) {
  QList<SolvaProxyOption> packages;
  for (const Json &entry : listOfAtMost(list, 1000, "Invalid proxy packages")) {
    packages << readOption(entry);
    // Called only to throw for an id that isn't a number from 1 to 10000, the range that
    // canonicalProxyRequest accepts.
    readProxyInt(packages.last().id, 1, 10000);
  }
  return packages;
}

QList<ProxyIpCatalog::Place> ProxyIpCatalog::readPlaces(const Json &list, const Json &marks) {
  const QSet<QString> soldOut = soldOutIn(marks);
  QList<Place> places;
  for (const Json &entry : listOfAtMost(list, 10000, "Invalid proxy locations")) {
    Place place{readOption(entry)};
    if (soldOut.contains(place.option.id)) continue;
    const Json &region = at(entry, {"region"}), &isps = at(entry, {"isps"});
    if (!region.is_null()) place.region = readProxyText(region, 128);
    // Without a list the city limits no ISPs. A list with a faulty id leaves an empty set, which
    // offers none in that city.
    if (isps.is_array())
      place.isps = readOrNothing([&] {
        QSet<QString> ids;
        for (const Json &id : isps) ids << readProxyText(id, 128);
        return ids;
      });
    places << place;
  }
  return places;
}

ProxyIpCatalog::ProxyIpCatalog(const QString &serviceId, const Json &document) : m_serviceId(serviceId) {
  // The document must name the service it was asked for, so that the choices of one service never
  // end up in the catalog of another.
  requireSolva(isProxyService(serviceId) && at(document, {"serviceId"}) == Json(serviceId),
               "Invalid proxy configuration");
  const Json &marks = at(document, {"metadata", "availability"});
  // A bound that isn't given keeps its default, 1 or 1000.
  const auto readBound = [&](const char *bound, int &value) {
    const Json &given = at(marks, {isRotatingProxy(serviceId) ? "traffic" : "quantity", bound});
    if (!given.is_null()) value = readProxyInt(given, 1, 1000);
  };
  readBound("min", m_amounts.lowest);
  readBound("max", m_amounts.highest);
  // Traffic is sold without a country, so the other lists stay empty.
  if (isRotatingProxy(serviceId)) return;

  m_countries = readCountries(at(document, {"countries"}), at(marks, {"countries"}));
  if (isPackagedProxy(serviceId)) m_packages = readPackages(at(document, {"packages"}));
  for (const QString &country : m_countries) {
    // The lambdas below use a bare pointer into these bytes, so the array must live as long as
    // they do.
    const QByteArray latin = country.toLatin1();
    const char *code = latin.constData();
    const auto periods = [&] {
      return readPeriods(serviceId, at(document, {"periods"}), at(marks, {"periodsPerCountry", code}));
    };
    // Faulty places are dropped even for the first country, since a place is optional while a
    // period isn't.
    const auto places = [&](const char *kind) {
      return readOrNothing([&] { return readPlaces(at(document, {kind, code}), at(marks, {kind, code})); });
    };
    // The reference is good only until the next insertion into the hash, so it is taken anew for
    // each country.
    Offer &offer = m_offers[country];
    // What is wrong with a later choice must not stop the first one.
    offer.periods = country == m_countries[0] ? periods() : readOrNothing(periods);
    if (hasRegions(serviceId)) offer.places[regions] = places("regions");
    if (hasRegions(serviceId)) offer.places[cities] = places("cities");
    if (hasIsps(serviceId)) offer.places[isps] = places("isps");
  }
}

QList<SolvaProxyOption> ProxyIpCatalog::locations(Places kind, const SolvaProxySelection &selection) const {
  const auto offer = m_offers.constFind(selection.country);
  if (offer == m_offers.cend()) return {};
  std::optional<QSet<QString>> ispsThere;
  // ISPs are narrowed only by a chosen city that has a list of its own. Otherwise all ISPs of the
  // country are offered.
  if (kind == isps && !selection.city.isEmpty())
    for (const Place &city : offer->places[cities])
      if (city.option.id == selection.city && city.isps) ispsThere = city.isps;
  const auto isThere = [&](const Place &place) {
    if (ispsThere) return ispsThere->contains(place.option.id);
    // A city whose region isn't known shows up under every region, rather than under none. With
    // region "a" chosen, a city of "b" is hidden.
    return kind != cities || selection.region.isEmpty() || place.region.isEmpty() || place.region == selection.region;
  };

  QList<SolvaProxyOption> found;
  QSet<QString> ids;
  for (const Place &place : offer->places[kind]) {
    // The first place with an id wins; later ones with the same id are left out.
    if (!isThere(place) || ids.contains(place.option.id)) continue;
    ids << place.option.id;
    found << place.option;
  }
  return found;
}

SolvaProxySelection ProxyIpCatalog::firstSelection(const QString &planId) const {
  const SolvaProxySelection selection{.serviceId = m_serviceId,
                                      .planId = planId,
                                      .packageId = m_packages.value(0).id,
                                      .amount = QString::number(m_amounts.lowest)};
  // Going through choose fills in the first period of the first country. With no countries, as for
  // a rotating service, both stay empty.
  return choose(selection, &SolvaProxySelection::country, m_countries.value(0));
}

SolvaProxySelection ProxyIpCatalog::choose(SolvaProxySelection selection, QString SolvaProxySelection::*choice,
                                           const QString &id) const {
  using Selection = SolvaProxySelection;
  selection.*choice = id;
  // Each choice clears what lies below it: a country resets period, region, city and ISP, a region
  // clears city and ISP, and a city only the ISP. Plan, package and amount stay.
  if (choice == &Selection::country) {
    selection.period = periods(id).value(0);
    selection.region.clear();
  }
  if (choice == &Selection::country || choice == &Selection::region) selection.city.clear();
  if (choice == &Selection::country || choice == &Selection::region || choice == &Selection::city)
    selection.ispId.clear();
  return selection;
}

static bool hasOption(const QList<SolvaProxyOption> &options, const QString &id) {
  return std::ranges::find(options, id, &SolvaProxyOption::id) != options.end();
}

Json ProxyIpCatalog::requestFor(const SolvaProxySelection &selection) const {
  const QStringList period = selection.period.split(u':');
  // Every field is handed over, and canonicalProxyRequest picks those that the service uses. The
  // amount therefore stands in for both traffic and quantity. A period "days:7" splits into unit
  // "days" and value "7"; without a colon the value is empty.
  const Json request = canonicalProxyRequest({{"serviceId", selection.serviceId},
                                              {"traffic", selection.amount},
                                              {"country", selection.country},
                                              {"period", {{"unit", period[0]}, {"value", period.value(1)}}},
                                              {"packageId", selection.packageId},
                                              {"planId", selection.planId},
                                              {"quantity", selection.amount},
                                              {"region", selection.region},
                                              {"city", selection.city},
                                              {"ispId", selection.ispId}});
  requireSolva(selection.serviceId == m_serviceId, "Proxy service mismatch");
  // The limits of this catalog may be narrower than the fixed 1 to 1000. A package has no
  // quantity, so its amount isn't looked at.
  if (!isPackagedProxy(m_serviceId)) readProxyInt(selection.amount, m_amounts.lowest, m_amounts.highest);
  if (isRotatingProxy(m_serviceId)) return request;
  requireSolva(m_countries.contains(selection.country), "Unavailable proxy country");
  requireSolva(periods(selection.country).contains(selection.period), "Unavailable proxy duration");
  requireSolva(!isPackagedProxy(m_serviceId) || hasOption(m_packages, selection.packageId),
               "Unavailable proxy package");
  const std::pair<Places, QString> chosen[] = {
      {regions, selection.region}, {cities, selection.city}, {isps, selection.ispId}};
  // Each place is looked up under the whole selection, so a city known to lie in another region is
  // refused even if the country has it.
  for (const auto &[kind, id] : chosen)
    requireSolva(id.isEmpty() || hasOption(locations(kind, selection), id), "Unavailable proxy location");
  return request;
}
