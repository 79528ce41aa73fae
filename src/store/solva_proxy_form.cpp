#include "solva_proxy_form.h"

using Selection = SolvaProxySelection;
using Options = QList<SolvaProxyOption>;

namespace {

struct Choice {
  QLatin1String name;
  const char *label;
  QString Selection::*value;
  const char *display = nullptr;  // by which an order keeps its words
};
// Each depends on those before it.
constexpr Choice allChoices[] = {
    {QLatin1String("proxy-service"), "solvaProxyService", &Selection::serviceId, "service"},
    {QLatin1String("proxy-plan"), "solvaProxyPlan", &Selection::planId, "plan"},
    {QLatin1String("proxy-country"), "solvaProxyCountry", &Selection::country},
    {QLatin1String("proxy-region"), "solvaProxyRegion", &Selection::region, "region"},
    {QLatin1String("proxy-city"), "solvaProxyCity", &Selection::city, "city"},
    {QLatin1String("proxy-isp"), "solvaProxyIsp", &Selection::ispId, "isp"},
    {QLatin1String("proxy-period"), "solvaProxyPeriod", &Selection::period},
    {QLatin1String("proxy-package"), "solvaProxyPackage", &Selection::packageId, "package"}};

const Choice &choiceWith(const QString &name) { return *std::ranges::find(allChoices, name, &Choice::name); }

bool isPlace(const QString &name) { return name == "proxy-region" || name == "proxy-city" || name == "proxy-isp"; }

Options optionsWith(const QStringList &ids) {
  Options options;
  for (const QString &id : ids) options << SolvaProxyOption{id, id};
  return options;
}

const SolvaProxyOption *optionWith(const Options &options, const QString &id) {
  const auto found = std::ranges::find(options, id, &SolvaProxyOption::id);
  return found == options.end() ? nullptr : &*found;
}

// There may be ten thousand, so each is described when it comes into view.
std::shared_ptr<NamedRows> rowsOf(const QString &name, const Options &options) {
  QStringList ids;
  if (isPlace(name)) ids << QString();
  QHash<QString, QString> labels;
  for (const SolvaProxyOption &option : options) {
    ids << option.id;
    labels.insert(option.id, option.label);
  }
  const auto textOf = [=](const QString &id) {
    if (name == "proxy-period") return solvaPeriodText(id.section(u':', 0, 0), id.section(u':', 1).toInt());
    return id.isEmpty() ? qtTrId("solvaProxyAny") : labels[id];
  };
  const auto rows = std::make_shared<NamedRows>(QList<NamedRows::Role>{{"text", textOf}});
  rows->setNames(ids);
  return rows;
}

constexpr int optionsRole = Qt::UserRole + 2, valueRole = Qt::UserRole + 3;

}  // namespace

QString solvaPeriodText(const QString &unit, int length) {
  return QString::number(length) + ' ' + qtTrId(unit == "days" ? "solvaProxyDay" : "solvaProxyMonth", length);
}

SolvaProxyForm::SolvaProxyForm()
    : m_rows({{"label", [](const QString &name) { return qtTrId(choiceWith(name).label); }},
              {"options", [this](const QString &name) { return QVariant::fromValue(m_optionRows[name].get()); }},
              {"value", [this](const QString &name) { return m_selection.*choiceWith(name).value; }}}) {}

const SolvaProxyService *SolvaProxyForm::serviceWith(const QString &id) const {
  const auto found = std::ranges::find(m_services, id, &SolvaProxyService::id);
  return found == m_services.end() ? nullptr : &*found;
}

static Selection startOf(const SolvaProxyService &service) {
  return {.serviceId = service.id, .planId = service.plans.value(0).id};
}

void SolvaProxyForm::setServices(QList<SolvaProxyService> services) {
  m_services = std::move(services);
  const SolvaProxyService *chosen = serviceWith(m_selection.serviceId);
  const bool isKept = chosen && (chosen->plans.isEmpty() || optionWith(chosen->plans, m_selection.planId));
  if (isKept) return settle(m_selection);
  m_catalog.reset();
  if (!chosen) chosen = serviceWith("static-residential-ipv4");
  if (!chosen && !m_services.isEmpty()) chosen = &m_services[0];
  settle(chosen ? startOf(*chosen) : Selection());
}

void SolvaProxyForm::setCatalog(ProxyIpCatalog catalog) {
  m_catalog = std::move(catalog);
  settle(m_selection);
  if (!m_request) settle(m_catalog->firstSelection(m_selection.planId));
}

void SolvaProxyForm::choose(const QString &name, const QString &id) {
  const Choice &choice = choiceWith(name);
  if (m_selection.*choice.value == id) return;
  const bool isService = choice.value == &Selection::serviceId;
  if (!isService && choice.value != &Selection::planId)
    return settle(m_catalog->choose(m_selection, choice.value, id), choice.value);
  m_catalog.reset();
  settle(isService ? startOf(*serviceWith(id)) : Selection{.serviceId = m_selection.serviceId, .planId = id});
  emit serviceChosen();
}

void SolvaProxyForm::setAmount(const QString &text) {
  if (text == m_selection.amount) return;
  Selection next = m_selection;
  next.amount = text;
  settle(next, &Selection::amount);
}

// Tells only of choices that differ: a country may have ten thousand cities.
void SolvaProxyForm::settle(Selection next, QString Selection::*latest) {
  const Selection former = std::exchange(m_selection, next);
  const auto formerRows = m_optionRows;  // until no view has them any more
  QStringList names;
  bool mayDiffer = !latest;
  for (const Choice &choice : allChoices) {
    if (mayDiffer) {
      const Options earlier = std::exchange(m_options[choice.name], optionsOf(choice.name));
      std::shared_ptr<NamedRows> &rows = m_optionRows[choice.name];
      if (!rows || m_options[choice.name] != earlier) rows = rowsOf(choice.name, m_options[choice.name]);
    }
    mayDiffer |= choice.value == latest;
    const bool isPeriod = choice.value == &Selection::period;
    if (!m_options[choice.name].isEmpty() || (isPeriod && m_catalog && !isRotatingProxy(next.serviceId)))
      names << choice.name;
  }
  if (names != m_rows.names()) {
    m_rows.setNames(names);
  } else {
    for (int row = 0; row < names.size(); ++row) {
      const QModelIndex place = m_rows.index(row);
      const auto value = choiceWith(names[row]).value;
      if (m_optionRows[names[row]] != formerRows[names[row]]) emit m_rows.dataChanged(place, place, {optionsRole});
      if (former.*value != next.*value) emit m_rows.dataChanged(place, place, {valueRole});
    }
  }

  m_request.reset();
  try {
    if (m_catalog) m_request = m_catalog->requestFor(m_selection);
  } catch (const FormatError &) {
    // Something is still to be chosen.
  }
  emit changed();
}

Options SolvaProxyForm::optionsOf(const QString &name) const {
  if (name == "proxy-service") {
    Options options;
    for (const SolvaProxyService &service : m_services) options << SolvaProxyOption{service.id, service.label};
    return options;
  }
  if (name == "proxy-plan") {
    const SolvaProxyService *service = serviceWith(m_selection.serviceId);
    return service ? service->plans : Options();
  }
  if (!m_catalog) return {};
  if (name == "proxy-country") return optionsWith(m_catalog->countries());
  if (name == "proxy-region") return m_catalog->locations(ProxyIpCatalog::regions, m_selection);
  if (name == "proxy-city") return m_catalog->locations(ProxyIpCatalog::cities, m_selection);
  if (name == "proxy-isp") return m_catalog->locations(ProxyIpCatalog::isps, m_selection);
  if (name == "proxy-period") return optionsWith(m_catalog->periods(m_selection.country));
  return m_catalog->packages();
}

OrderedMap<QString, QString> SolvaProxyForm::displayLabels() const {
  OrderedMap<QString, QString> labels;
  for (const Choice &choice : allChoices)
    if (const auto *option = optionWith(m_options[choice.name], m_selection.*choice.value); option && choice.display)
      labels.insert(choice.display, option->label);
  return labels;
}

QString SolvaProxyForm::amountLabel() const {
  if (!m_catalog || isPackagedProxy(m_selection.serviceId)) return {};
  return qtTrId(isRotatingProxy(m_selection.serviceId) ? "solvaProxyTraffic" : "solvaQuantity");
}

QString SolvaProxyForm::amountError() const {
  if (amountLabel().isEmpty()) return {};
  const auto [lowest, highest] = m_catalog->amountLimits();
  const int amount = m_selection.amount.toInt();
  return amount >= lowest && amount <= highest ? QString() : QString("%1–%2").arg(lowest).arg(highest);
}
