/*
 * Answers TLS connections on a local port with a certificate signed by its own key, so a client
 * that checks certificates has one to refuse. The context is made first, and the server then hands
 * each socket to a handshake that uses it.
 */
#pragma once

#include <cstdint>
#include <memory>
#include <openssl/ssl.h>
#include <openssl/x509.h>

#include "TestServer.h"

namespace zandrel {

/// A server whose certificate is made by itself: nobody vouches for it.
class UntrustedTls {
public:
    std::uint16_t Port() const { return server.Port(); }

private:
    static std::shared_ptr<SSL_CTX> MakeContext() {
        const std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> key(EVP_RSA_gen(2048), &EVP_PKEY_free);
        const std::unique_ptr<X509, decltype(&X509_free)> certificate(X509_new(), &X509_free);
        X509_gmtime_adj(X509_getm_notBefore(certificate.get()), 0);
        X509_gmtime_adj(X509_getm_notAfter(certificate.get()), 3600);
        // Key, names and times must be in place before X509_sign, whose signature covers them.
        // Issuer and subject are the same name, which makes it self-signed.
        X509_set_pubkey(certificate.get(), key.get());
        X509_NAME* name = X509_get_subject_name(certificate.get());
        const auto* text = reinterpret_cast<const unsigned char*>("127.0.0.1");
        X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, text, -1, -1, 0);
        X509_set_issuer_name(certificate.get(), name);
        X509_sign(certificate.get(), key.get(), EVP_sha256());
        std::shared_ptr<SSL_CTX> context(SSL_CTX_new(TLS_server_method()), &SSL_CTX_free);
        // The context takes its own references, so the key and certificate may be freed on return.
        SSL_CTX_use_certificate(context.get(), certificate.get());
        SSL_CTX_use_PrivateKey(context.get(), key.get());
        return context;
    }

    void ShakeHands(int socket) const {
        SSL* connection = SSL_new(context.get());
        SSL_set_fd(connection, socket);
        SSL_accept(connection);
        char byte = 0;
        SSL_read(connection, &byte, 1);  // until the other side leaves
        // SSL_set_fd leaves the socket with its owner, so this does not close it.
        SSL_free(connection);
    }

    // Declared before the server, whose answers use it: it is made earlier and destroyed later.
    std::shared_ptr<SSL_CTX> context = MakeContext();
    TestServer server{[this](int socket, const std::string&) { ShakeHands(socket); },
                      TestServer::Reading::LEFT_TO_THE_ANSWER};
};

}  // namespace zandrel
