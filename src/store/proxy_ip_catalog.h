#pragma once

#include <QHash>
#include <QSet>
#include <optional>

#include "json.h"

// One of the things among which the buyer of an IP service chooses.
struct SolvaProxyOption {
  QString id;
  QString label;
  bool operator==(const SolvaProxyOption &) const = default;
};

// An IP service that can be ordered now.
struct SolvaProxyService {
  QString id;
  QString label;
  QList<SolvaProxyOption> plans;  // perhaps none
  bool operator==(const SolvaProxyService &) const = default;
};
QList<SolvaProxyService> readSolvaProxyServices(const Json &document);  // throws FormatError

// The id of a service tells how it is sold: by traffic, everywhere and without an end; or for a country and a time, in
// packages or by the piece.
bool isRotatingProxy(const QString &serviceId);
bool isPackagedProxy(const QString &serviceId);

// What the buyer has chosen. An empty region, city or ISP is any.
struct SolvaProxySelection {
  QString serviceId;
  QString planId;
  QString country;
  QString period;  // "months:3" or "days:7"
  QString packageId;
  QString region;
  QString city;
  QString ispId;
  QString amount;  // as he types it: GB of traffic, or pieces
  bool operator==(const SolvaProxySelection &) const = default;
};

// The one form in which the store is asked for a price, and gets the order. Throws FormatError for what it never sells.
Json canonicalProxyRequest(const Json &request);

// What can be chosen for one service. It is read once, so that every choice comes without a wait, however many cities
// there are.
class ProxyIpCatalog {
 public:
  enum Places { regions, cities, isps };
  struct Amounts {
    int lowest = 1;
    int highest = 1000;
  };

  // Throws FormatError if nothing can be bought with it.
  ProxyIpCatalog(const QString &serviceId, const Json &document);

  const QString &serviceId() const { return m_serviceId; }
  const QStringList &countries() const { return m_countries; }
  const QList<SolvaProxyOption> &packages() const { return m_packages; }
  Amounts amountLimits() const { return m_amounts; }
  QStringList periods(const QString &country) const { return m_offers.value(country).periods; }
  // In the country, region and city of the selection.
  QList<SolvaProxyOption> locations(Places kind, const SolvaProxySelection &selection) const;

  // What is chosen at first.
  SolvaProxySelection firstSelection(const QString &planId) const;
  // The selection with another choice. What depended on the former one falls back:
  //   selection = catalog.choose(selection, &SolvaProxySelection::country, "US");
  SolvaProxySelection choose(SolvaProxySelection selection, QString SolvaProxySelection::*choice,
                             const QString &id) const;
  // Throws FormatError for a selection that isn't offered.
  Json requestFor(const SolvaProxySelection &selection) const;

 private:
  struct Place {
    SolvaProxyOption option;
    QString region = {};                     // of a city, if it is known
    std::optional<QSet<QString>> isps = {};  // of a city, if not all
  };
  struct Offer {
    QStringList periods;
    QList<Place> places[3];
  };

  static QList<Place> readPlaces(const Json &list, const Json &marks);

  QString m_serviceId;
  QStringList m_countries;
  QList<SolvaProxyOption> m_packages;
  Amounts m_amounts;
  QHash<QString, Offer> m_offers;  // by country
};
