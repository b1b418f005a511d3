// The network settings, the proxy, and the diagnosis.
#include <cstdlib>

#include "engine/update/address.h"
#include "engine/update/diagnosis.h"
#include "engine/update/feed.h"
#include "tests/engine/update/sync_fixture.h"
#include "tests/engine/update/system_authorities.h"

namespace kavel {
namespace {

void SetVariable(const char* name, const std::string& value) {
  setenv(name, value.c_str(), 1);
}

TEST(NetworkSettings, TheFirstSourceThatIsSetWins) {
  CleanNetworkSettings machine;
  const auto proxy = [] {
    return ReadNetworkSettings().proxy_source + " " + ReadNetworkSettings().proxy;
  };
  const auto bundle = [] { return ReadNetworkSettings().certificate_bundle; };
  EXPECT_EQ(proxy(), "none ");
  for (const char* name :
       {"HTTP_PROXY", "http_proxy", "ALL_PROXY", "all_proxy", "HTTPS_PROXY", "https_proxy"}) {
    SetVariable(name, name);
    EXPECT_EQ(proxy(), std::string("environment ") + name);
  }
  machine.Deploy("proxy", "deployed");
  EXPECT_EQ(proxy(), "deployment deployed");

  SetVariable("SSL_CERT_FILE", "a");
  EXPECT_EQ(bundle(), "a");
  machine.Deploy("ca_bundle", "b");
  EXPECT_EQ(bundle(), "b");
  SetVariable("KAVEL_CA_BUNDLE", "c");
  EXPECT_EQ(bundle(), "c");

  SetNetworkUserSettings(" typed ", "d");
  EXPECT_EQ(proxy(), "preferences typed");
  EXPECT_EQ(bundle(), "d");

  machine.Deploy("server_url", "https://deployed.test/base//");
  EXPECT_EQ(DatabaseFeedUrl(UpdateChannel::kBeta),
            "https://deployed.test/base/api/downloads/db/test");
  SetVariable("KAVEL_LICENSE_SERVER", "https://chosen.test");
  EXPECT_EQ(ServerBaseUrl(), "https://chosen.test");
}

TEST(NetworkSettings, NotesNameWhatIsIgnored) {
  CleanNetworkSettings machine;
  SetVariable("KAVEL_LICENSE_SERVER", "http://plain.test");
  machine.Deploy("server_url", "https://deployed.test");
  EXPECT_EQ(ServerBaseUrl(), "https://deployed.test");

  machine.Deploy("server_url", "https://me:secret@deployed.test");
  machine.Deploy("update_public_key", "abcd");
  machine.Deploy("proxy", 8080);
  const ConnectionDiagnosis diagnosis = DiagnoseServerConnection();
  EXPECT_EQ(diagnosis.message, "No update server is configured.");
  EXPECT_EQ(diagnosis.notes,
            R"(KAVEL_LICENSE_SERVER is ignored: it is not an https address.
"server_url" in the deployment file is ignored: it contains a user name or password.
"update_public_key" in the deployment file is ignored: it is not 64 hexadecimal digits.
"proxy" in the deployment file cannot be used: it is not a string.)");

  machine.WriteDeploymentFile(R"({"proxy": "me:secret@proxy",})");
  EXPECT_EQ(ReadNetworkSettings().notes.at(0), "The deployment file " +
                                                   std::string(std::getenv("KAVEL_CONFIG")) +
                                                   " is ignored: it is not a valid JSON object.");
}

TEST(Address, NoProxyMatchesDomainsPortsAndNetworks) {
  struct Case {
    const char* server;
    const char* no_proxy;
    bool bypasses;
  };
  const Case cases[] = {
      {"https://db.site.test", "*", true},
      {"https://db.site.test", "other, SITE.test", true},
      {"https://site.test", ".site.test", true},
      {"https://db.site.test", "*.site.test:443", true},
      {"https://db.site.test", "site.test:8443", false},
      {"https://website.test", "site.test,,", false},
      {"https://10.1.2.3", "10.0.0.0/15", true},
      {"https://10.2.2.3", "10.0.0.0/15", false},
      {"https://10.1.2.3", "2.3 10.1.2.3/33", false},
      {"https://10.1.2.3:8443", "10.1.2.3:8443", true},
      {"https://[::1]", "::1", true},
      {"https://[fd00::5]:8443", "[fd00::5]:8443", true},
  };
  for (const Case& test : cases) {
    EXPECT_EQ(BypassesProxy(ParseAddress(test.server).value(), test.no_proxy), test.bypasses)
        << test.server << " " << test.no_proxy;
  }
}

TEST(Address, HidesAnyPassword) {
  EXPECT_EQ(HideCredentials("http://proxy:3128"), "http://proxy:3128");
  EXPECT_EQ(HideCredentials("socks5://me:p@ss/w#rd@proxy:1080"), "socks5://***@proxy:1080");
  EXPECT_EQ(HideCredentials("me:odd://secret@proxy"), "***@proxy");
}

using NetworkTest = SyncTest;

TEST_F(NetworkTest, TheDiagnosisNamesTheFirstStepThatFails) {
  const std::string url = site_.server.Url();
  const auto diagnose = [this](const std::string& server) {
    site_.Deploy("server_url", server);
    return DiagnoseServerConnection().message;
  };
  EXPECT_EQ(diagnose(url), "The connection to " + url + " works.");
  EXPECT_EQ(site_.server.TakeLog(), "/api/health - -\n");
  EXPECT_EQ(diagnose(url + "/500"), "The server answered HTTP 500. Ask your administrator.");

  // A label this long fails without a question to any name server.
  const std::string name = std::string(64, 'x') + ".invalid";
  const std::string unresolved =
      "The name " + name + " could not be resolved. Check the address and your network.";
  EXPECT_EQ(diagnose("https://" + name), unresolved);

  const ReservedPort closed;
  EXPECT_EQ(diagnose("https://" + closed.Address()),
            "https://" + closed.Address() +
                " could not be reached. Check your network, firewall and proxy.");

  site_.Deploy("ca_bundle", nullptr);
  EXPECT_EQ(diagnose(url),
            "No trusted connection to " + url +
                " could be made: SSL certificate problem: unable to get local issuer certificate. "
                "Check the date of this computer. If your company inspects traffic, set its "
                "certificate in the preferences.");

  site_.Deploy("proxy", name);
  EXPECT_EQ(diagnose(url), unresolved);
}

TEST_F(NetworkTest, TheCompanyBundleAddsToTheSystemsAuthorities) {
  const WebServer company;
  site_.Deploy("ca_bundle", company.Authority().string());
  EXPECT_PRED2(Contains, DiagnoseServerConnection().message, "No trusted connection");

  SetSystemAuthorities(site_.server.Authority());
  for (const std::string& url : {site_.server.Url(), company.Url()}) {
    site_.Deploy("server_url", url);
    EXPECT_EQ(DiagnoseServerConnection().message, "The connection to " + url + " works.");
  }
  SetSystemAuthorities({});
}

TEST_F(NetworkTest, GoesThroughTheProxyAndKeepsItsPasswordSecret) {
  const ProxyServer proxy;
  const std::string password = ProxyServer::kPassword;
  SetNetworkUserSettings("http://crew:" + password + "@" + proxy.Address(), "");
  site_.Publish({"1", old_});
  EXPECT_EQ(Sync().message, "Projector database ready (version 1).");
  const std::string feed = "/api/downloads/db/prod/";
  EXPECT_EQ(site_.server.TakeLog(), feed + "projectors.manifest - -\n" + feed +
                                        "projectors.manifest.sig - -\n" + feed + Sha256Of(old_) +
                                        ".bin - -\n");

  const ConnectionDiagnosis diagnosis = DiagnoseServerConnection();
  EXPECT_EQ(diagnosis.message, "The connection to " + site_.server.Url() + " works.");
  EXPECT_EQ(diagnosis.proxy, "http://***@" + proxy.Address());
  EXPECT_EQ(diagnosis.proxy_source, "preferences");
  EXPECT_EQ(diagnosis.certificate_bundle, site_.server.Authority());

  // The proxy works, but the server behind it does not.
  site_.server.Kill();
  EXPECT_EQ(DiagnoseServerConnection().message,
            site_.server.Url() + " could not be reached. Check your network, firewall and proxy.");
}

TEST_F(NetworkTest, NeverGoesDirectWhenTheProxyFailsUnlessExempt) {
  const ProxyServer proxy;
  const ReservedPort closed;
  site_.Publish({"1", old_});
  const std::string refused = "). Check its user name and password.";
  const std::string unreachable = " could not be reached. Check your network, firewall and proxy.";
  const std::pair<std::string, std::string> cases[] = {
      {"crew:wrong@" + proxy.Address(), "The proxy refused the connection (HTTP 401" + refused},
      {proxy.Address(), "The proxy refused the connection (HTTP 407" + refused},
      {"crew:secret@" + closed.Address(), "***@" + closed.Address() + unreachable},
      {"ftp://crew:secret@proxy", "ftp://***@proxy" + unreachable},
      {"http://crew:secret@proxy:port", "http://***@proxy:port" + unreachable},
  };
  for (const auto& [address, message] : cases) {
    SetVariable("HTTPS_PROXY", address);
    const DatabaseSyncResult result = Sync();
    EXPECT_EQ(result.state, UpdateState::kNetworkFailure);
    EXPECT_EQ(result.message, message);
    EXPECT_EQ(DiagnoseServerConnection().message, message);
  }
  site_.Deploy("proxy", 8080);
  const std::string unusable =
      "\"proxy\" in the deployment file cannot be used: it is not a string.";
  EXPECT_EQ(Sync().message, unusable);
  EXPECT_EQ(DiagnoseServerConnection().message, unusable);
  EXPECT_EQ(DiagnoseServerConnection().notes, "");
  EXPECT_EQ(site_.server.TakeLog(), "");

  SetNetworkUserSettings(closed.Address(), "");
  SetVariable("NO_PROXY", "example.test,127.0.0.1");
  EXPECT_TRUE(Sync().ok);
  EXPECT_EQ(DiagnoseServerConnection().proxy_source, "none");
}

}  // namespace
}  // namespace kavel
