"""The folder of the Mac application: bundle_test.py BUILD"""
import json
import plistlib
import shutil
import signal
import subprocess
import sys
import tempfile
import time
import unittest
from pathlib import Path

BUILD = Path(sys.argv.pop())
BUNDLE = BUILD / "Tarsil.app"
PROJECT = Path(__file__).parent.parent.parent
LAUNCH = PROJECT / "sandbox" / "launch"
TEXTS = PROJECT / "src" / "l10n"


class BundleTest(unittest.TestCase):
    def test_description(self):
        description = plistlib.loads((BUNDLE / "Contents/Info.plist").read_bytes())
        self.assertEqual(description["CFBundleIdentifier"], "com.tarsil.accelerator")
        self.assertRegex(description["CFBundleShortVersionString"], r"^\d+\.\d+\.\d+$")
        self.assertRegex(description["CFBundleVersion"], r"^\d+$")
        self.assertEqual(description["CFBundleURLTypes"][0]["CFBundleURLSchemes"], ["tarsil"])
        for place in (f"MacOS/{description['CFBundleExecutable']}", f"Resources/{description['CFBundleIconFile']}",
                      "MacOS/TarsilCore", "MacOS/TarsilScript", "Resources/deployment.json"):
            self.assertTrue((BUNDLE / "Contents" / place).exists(), place)

    def test_the_system_says_in_four_languages_why_it_asks_for_the_local_network(self):
        english = plistlib.loads((BUNDLE / "Contents/Info.plist").read_bytes())  # for whoever speaks none of them
        for folder in ("", "en", "ja", "ru", "zh_CN"):
            words = BUNDLE / f"Contents/Resources/{folder}.lproj/InfoPlist.strings"
            told = plistlib.loads(words.read_bytes()) if folder else english
            texts = json.loads((TEXTS / f"{folder or 'en'}.json").read_bytes())
            self.assertEqual(told["NSLocalNetworkUsageDescription"], texts["localNetworkUsage"], folder)

    def test_program_finds_its_data_and_helpers(self):
        with tempfile.TemporaryDirectory() as directory:
            run = Path(directory)
            shutil.copytree(BUNDLE, run / "Tarsil.app", symlinks=True)
            contents = run / "Tarsil.app/Contents"
            # The sandbox's own, which differ from run to run.
            (contents / "Resources/deployment.json").unlink()
            (contents / "Resources/deployment.json").symlink_to(run / "deployment.json")
            (contents / "Resources/mac").symlink_to(run / "mac")
            (contents / "Resources/authority.pem").symlink_to(run / "authority.pem")
            program = subprocess.Popen([LAUNCH, BUILD, run, contents / "MacOS/Tarsil"], stdout=subprocess.PIPE,
                                       stderr=subprocess.STDOUT)
            calls = run / "core-calls.jsonl"
            deadline = time.monotonic() + 60
            while not calls.exists() and program.poll() is None and time.monotonic() < deadline:
                time.sleep(0.1)
            program.send_signal(signal.SIGTERM)
            output = program.communicate(timeout=30)[0].decode()
            self.assertTrue(calls.exists(), output)


if __name__ == "__main__":
    unittest.main()
