#!/bin/bash
# Installs the missing build dependencies. For Debian; runs as root or through sudo.
set -euo pipefail

packages=(
  g++ clang-19 libclang-rt-19-dev llvm-19 clang-format-19 clang-tidy-19
  cmake ninja-build ccache mold pkg-config
  libsqlite3-dev libssl-dev nlohmann-json3-dev libcurl4-openssl-dev zlib1g-dev libstb-dev
  libcairo2-dev libfreetype-dev libpng-dev libjpeg-dev libtiff-dev libembree-dev libtbb-dev
  libgtest-dev libbenchmark-dev fonts-dejavu-core qpdf poppler-utils
  nginx-light tinyproxy-bin curl openssl ca-certificates python3
)

installed=$(dpkg-query -W -f='${Package}:${db:Status-Status} ' "${packages[@]}" 2>/dev/null || true)
missing=()
for package in "${packages[@]}"; do
  [[ " $installed" == *" $package:installed "* ]] || missing+=("$package")
done
[ ${#missing[@]} -eq 0 ] && exit 0

echo "Installing: ${missing[*]}"
as_root=()
[ "$(id -u)" -eq 0 ] || as_root=(sudo)
"${as_root[@]}" apt-get update -qq

# The tests start their own nginx. If it is installed here, its system service stays off.
new_nginx=false
[ -e /usr/sbin/nginx ] || new_nginx=true
policy=/usr/sbin/policy-rc.d
if $new_nginx && [ ! -e $policy ]; then
  trap '"${as_root[@]}" rm -f $policy' EXIT
  printf '#!/bin/sh\nexit 101\n' | "${as_root[@]}" install -m 755 /dev/stdin $policy
fi
"${as_root[@]}" env DEBIAN_FRONTEND=noninteractive \
  apt-get install -y -qq --no-install-recommends "${missing[@]}" >/dev/null
if $new_nginx; then "${as_root[@]}" /usr/sbin/update-rc.d nginx disable; fi
