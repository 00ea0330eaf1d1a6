/*
 * Checks the engine's sound from a bank's events to the mixed samples. Tests with a SoundStage
 * start events of a bank, let Hear run frames and mix sound by hand, and read the last pair of
 * samples: Quiet adds 0.1, Loud 0.2 and Other 0.4, so a sum tells which voices are in it. Ends
 * come back through callbacks during the frames that Hear runs. The last three tests do without
 * the stage: one lets SoundOutput run against the real clock, one feeds SoundReserve invented
 * times, and one compares two ways of playing the same file.
 */
using System;
using System.Collections.Generic;
using System.Diagnostics;
using System.IO;
using System.Linq;
using System.Runtime.CompilerServices;
using System.Threading;
using Brimhold.Engine.Tests.Assets;
using SDL;
using Xunit;

namespace Brimhold.Engine.Tests.Audio;

/// <summary>
/// SoundEngine and SoundBanks are static, so the tests share them. xUnit runs the tests of one
/// class one after another, which keeps them from hearing each other.
/// </summary>
public class SoundTests
{
    [Fact]
    public void AnEventIsHeardFromWhereItsObjectIs()
    {
        using var sounds = new SoundStage("""
            { "events": [
                { "name": "Bell", "loop": true, "nearest": 10, "farthest": 20, "sounds": [{ "clip": { "asset": "Other" } }] },
                { "name": "Song", "loop": true, "sounds": [{ "clip": { "asset": "Other" }, "volume": 0.5 }], "drives": [{ "parameter": "Music" }] } ],
              "parameters": [{ "name": "Music", "start": 50 }] }
            """);
        var ear = new GameObject("Ear", typeof(SoundListener)).Transform;
        var bell = new GameObject("Bell");
        Assert.True(SoundBanks.Load("Sounds"));
        var playing = SoundEngine.Post("Bell", bell);
        Assert.NotEqual(0u, playing);
        Assert.Equal((0.4f, 0.4f), sounds.Hear());
        // Halfway between nearest 10 and farthest 20 a quarter of the loudness is left: 0.4 * 0.5
        // * 0.5 = 0.1.
        bell.Transform.Position = new Vector3(0, 0, 15);
        Assert.Equal((0.1f, 0.1f), sounds.Hear());
        // At 9 the bell is within nearest, so distance takes nothing away and the sides differ by
        // direction alone.
        bell.Transform.Position = new Vector3(9, 0, 0);
        var (left, right) = sounds.Hear();
        Assert.True(right > left * 2);
        // The world turns with the listener's head.
        ear.EulerAngles = new Vector3(0, 180, 0);
        Assert.Equal((right, left), sounds.Hear());
        bell.Transform.Position = new Vector3(30, 0, 0);
        Assert.Equal((0, 0), sounds.Hear());
        EngineObject.DestroyNow(bell);
        // Without an object the song has no place and reaches both sides alike: 0.4 * volume 0.5 *
        // Music 50 of 100 = 0.1.
        SoundEngine.Post("Song", null);
        Assert.Equal((0.1f, 0.1f), sounds.Hear());
        Assert.Equal(50, SoundEngine.GetParameter("Music"));
        // The parameter reaches a voice that already plays: its factor goes from 0.5 to 1.
        SoundEngine.SetParameter("Music", 100);
        Assert.Equal((0.2f, 0.2f), sounds.Hear());
    }

    [Fact]
    public void TheEndIsToldOnceAndActionsReachWhatPlays()
    {
        using var sounds = new SoundStage("""
            { "events": [ { "name": "Hit", "id": 77, "sounds": [{ "clip": { "asset": "Loud" } }] },
                          { "name": "Hum", "loop": true, "sounds": [{ "clip": { "asset": "Quiet" } }] } ] }
            """);
        SoundBanks.Load("Sounds");
        var told = new List<string>();
        void Tell(object? cookie, int type, uint id) => told.Add($"{cookie} {type} {id}");
        SoundEngine.Post(77, null, SoundEngine.TellEnd, Tell, "first");
        // Handing over a callback isn't enough. Without TellEnd in the flags it isn't called, so
        // "unasked" must not turn up in the list.
        SoundEngine.Post(77, null, 0, Tell, "unasked");
        sounds.Hear(0.9f);
        Assert.Empty(told);
        // 0.9 s and 0.2 s together pass the clip's one second.
        sounds.Hear(0.2f);
        Assert.Equal(["first 1 77"], told);

        var (a, b) = (new GameObject("A"), new GameObject("B"));
        var hum = NameHash.Of("Hum");
        SoundEngine.Post(hum, a, SoundEngine.TellEnd, Tell, "a");
        var ofB = SoundEngine.Post(hum, b);
        // Two hums of 0.1 add up to 0.2, so each action below shows in the sum whom it has
        // reached.
        Assert.Equal((0.2f, 0.2f), sounds.Hear());
        Assert.Equal(SoundResult.Done, SoundEngine.Act(hum, SoundAction.Pause, a));
        Assert.Equal((0.1f, 0.1f), sounds.Hear(3));
        // The fade takes 1000 ms. After half of it A is back at 0.05, which with B's 0.1 makes
        // 0.15.
        SoundEngine.Act(hum, SoundAction.Resume, a, 1000);
        Assert.Equal((0.15f, 0.15f), sounds.Hear(0.5f));
        SoundEngine.StopPlaying(ofB);
        // Completes A's fade, so that the 0.1 below is A alone at full loudness.
        sounds.Hear(0.5f);
        Assert.Equal((0.1f, 0.1f), sounds.Hear());
        // Whoever is gone falls silent.
        EngineObject.DestroyNow(a);
        Assert.Equal((0, 0), sounds.Hear(0.3f));
        Assert.Equal("a 1 " + hum, told[^1]);

        SoundEngine.Post(77, null, SoundEngine.TellEnd, Tell, "late");
        // 950 ms into a clip of 1000 ms leaves 50 ms, so 0.1 s of sound is enough to reach the
        // end.
        SoundEngine.Seek(77, null, 950);
        sounds.Hear(0.1f);
        Assert.Equal("late 1 77", told[^1]);
        // An id that no loaded bank knows throws nothing: Act returns Failed, and Post returns 0
        // in place of a playing id.
        Assert.Equal((SoundResult.Failed, 0u), (SoundEngine.Act(5, SoundAction.Stop, null), SoundEngine.Post(5, null)));
    }

    [Fact]
    public void SwitchesAndStatesChooseTheSound()
    {
        using var sounds = new SoundStage("""
            { "events": [
                { "name": "Step", "loop": true, "sounds": [
                    { "clip": { "asset": "Quiet" }, "group": "Ground", "value": "Grass" },
                    { "clip": { "asset": "Other" }, "group": "Ground", "value": "Stone" } ] },
                { "name": "Air", "loop": true, "order": "Together", "sounds": [
                    { "clip": { "asset": "Quiet" } }, { "clip": { "asset": "Loud" }, "group": "Day", "value": "Night" } ] } ],
              "switches": [{ "name": "Ground", "values": ["Grass", "Stone"] }], "states": [{ "name": "Day", "values": ["Noon", "Night"] }] }
            """);
        SoundBanks.Load("Sounds");
        var (a, b) = (new GameObject("A"), new GameObject("B"));
        SoundEngine.SetSwitch("Ground", "Stone", b);
        // Nobody has set a switch for A, so it gets the first value in the list, Grass.
        SoundEngine.Post("Step", a);
        Assert.Equal(0.1f, sounds.Hear().Left);
        SoundEngine.Post("Step", b);
        Assert.Equal(0.5f, sounds.Hear().Left);
        SoundEngine.SetSwitch("Ground", "Stone", a);
        // The sum moves from 0.1 + 0.4 to 0.4 + 0.4 in a crossfade. A hard cut would already give
        // 0.8 here, a missed change still 0.5.
        var between = sounds.Hear(0.18f).Left;
        Assert.InRange(between, 0.52f, 0.78f);
        Assert.Equal(0.8f, sounds.Hear(0.4f).Left);
        // Null reaches the steps of both objects; one left over would add its 0.4 to what is
        // measured next.
        SoundEngine.Act(NameHash.Of("Step"), SoundAction.Stop, null);
        SoundEngine.Post("Air", null);
        Assert.Equal(0.1f, sounds.Hear(0.1f).Left);
        // With the order Together all sounds that fit the state play. At Noon that is Quiet alone;
        // Night adds Loud to the running event, 0.1 + 0.2 = 0.3.
        SoundEngine.SetState("Day", "Night");
        Assert.Equal(0.3f, sounds.Hear(0.5f).Left);
    }

    [Fact]
    public void AHeldTuneStaysSilentAndAnEndingOneEnds()
    {
        using var sounds = new SoundStage("""
            { "events": [ { "name": "Tune", "loop": true, "sounds": [
                { "clip": { "asset": "Quiet" }, "group": "Day", "value": "Noon" }, { "clip": { "asset": "Loud" }, "group": "Day", "value": "Night" } ] } ],
              "states": [{ "name": "Day", "values": ["Noon", "Night"] }] }
            """);
        SoundBanks.Load("Sounds");
        var tune = NameHash.Of("Tune");
        var ended = 0;
        SoundEngine.Post(tune, null, SoundEngine.TellEnd, (_, _, _) => ended++);
        SoundEngine.Act(tune, SoundAction.Pause, null);
        sounds.Hear(0.1f);
        // The change picks Loud while the tune is paused. Its new voice must be held like the old
        // one, or 0.2 would be heard.
        SoundEngine.SetState("Day", "Night");
        Assert.Equal(0, sounds.Hear(0.5f).Left);
        SoundEngine.Act(tune, SoundAction.Resume, null);
        Assert.Equal(0.2f, sounds.Hear(0.5f).Left);

        SoundEngine.Act(tune, SoundAction.Stop, null, 300);
        // Neither a pause nor a resume may call back a tune that is already stopping.
        SoundEngine.Act(tune, SoundAction.Pause, null);
        SoundEngine.Act(tune, SoundAction.Resume, null);
        // Stops the tune again every 100 ms. If each Stop began a new fade of 300 ms, none would
        // run out; the first one has to go on and be over within these 0.4 s.
        for (var i = 0; i < 4; i++)
        {
            sounds.Hear(0.1f);
            SoundEngine.Act(tune, SoundAction.Stop, null, 300);
        }
        // Tuple elements are evaluated from left to right, so the frames in Hear have told the end
        // before the counter is read. Other checks in this class rely on the same order.
        Assert.Equal((0, 1), (sounds.Hear().Left, ended));
    }

    [Fact]
    public void AShortSoundOutlivesItsObjectUnlessItIsHeld()
    {
        using var sounds = new SoundStage("""{ "events": [ { "name": "Hit", "sounds": [{ "clip": { "asset": "Loud" } }] } ] }""");
        SoundBanks.Load("Sounds");
        var hit = NameHash.Of("Hit");
        var told = new List<object?>();
        var (held, free) = (new GameObject("Held"), new GameObject("Free"));
        foreach (var target in new[] { held, free })
            SoundEngine.Post(hit, target, SoundEngine.TellEnd, (cookie, _, _) => told.Add(cookie), target.Name);
        SoundEngine.Act(hit, SoundAction.Pause, held);
        sounds.Hear(0.1f);
        EngineObject.DestroyNow(held);
        EngineObject.DestroyNow(free);
        // Free plays to its end without its object. Held is paused and would never get there by
        // itself, so it ends with its object and is told.
        Assert.Equal(0.2f, sounds.Hear(0.3f).Left);
        Assert.Equal(["Held"], told);
        // Whoever pauses an event everywhere may reach one whose object is gone already.
        SoundEngine.Act(hit, SoundAction.Pause, null);
        // Just 0.1 + 0.3 + 0.3 = 0.7 s of the clip's second have passed, so this end comes from
        // the pause and not from the clip running out.
        sounds.Hear(0.3f);
        Assert.Equal(["Held", "Free"], told);
    }

    [Fact]
    public void WhoMarchesFarAwayIsHeardWhenOneComesNearer()
    {
        using var sounds = new SoundStage("""
            { "events": [ { "name": "Tramp", "loop": true, "nearest": 10, "farthest": 20, "sounds": [{ "clip": { "asset": "Loud" } }] },
                          { "name": "Shout", "nearest": 10, "farthest": 20, "sounds": [{ "clip": { "asset": "Loud" } }] } ] }
            """);
        SoundBanks.Load("Sounds");
        var ear = new GameObject("Ear", typeof(SoundListener)).Transform;
        // The troops stand at 100, 200 and so on up to 10000, all out of earshot from 0. They
        // outnumber the 64 short sounds that survive in the crowd test below, so being unheard
        // must not cost a loop its life.
        for (var i = 0; i < 100; i++)
        {
            var troop = new GameObject("Troop");
            troop.Transform.Position = new Vector3(0, 0, 100 + i * 100);
            SoundEngine.Post("Tramp", troop);
            sounds.Hear();
        }
        var ended = 0;
        SoundEngine.Post("Shout", GameObject.Find("Troop"), SoundEngine.TellEnd, (_, _, _) => ended++);
        // Time passes for the unheard, too: the shout goes on at 0.9 s and has ended at 1.1 s,
        // without one audible sample.
        Assert.Equal((0, 0), (sounds.Hear(0.9f).Left, ended));
        Assert.Equal((0, 1), (sounds.Hear(0.2f).Left, ended));
        // The first, the fiftieth and the last troop. Their neighbours are 100 away and farthest
        // is 20, so exactly one is in range and gives 0.2.
        foreach (var place in new[] { 100, 5000, 10000 })
        {
            ear.Position = new Vector3(0, 0, place);
            Assert.Equal(0.2f, sounds.Hear(0.1f).Left);
        }
    }

    [Fact]
    public void WhatHappensWhileEverythingStandsStillIsNotHeardAtTheReturn()
    {
        using var sounds = new SoundStage("""
            { "events": [ { "name": "Hit", "sounds": [{ "clip": { "asset": "Loud" } }] },
                          { "name": "Hum", "loop": true, "sounds": [{ "clip": { "asset": "Quiet" } }] },
                          { "name": "March", "loop": true, "sounds": [{ "clip": { "asset": "Other" } }] } ] }
            """);
        SoundBanks.Load("Sounds");
        var told = new List<object?>();
        void Tell(object? cookie, int type, uint id) => told.Add(cookie);
        SoundEngine.Post(NameHash.Of("Hit"), null, SoundEngine.TellEnd, Tell, "before");
        // Leaves half of "before" to be heard after the waking.
        sounds.Hear(0.5f);
        SoundEngine.Suspend();
        SoundEngine.Post(NameHash.Of("Hit"), null, SoundEngine.TellEnd, Tell, "meanwhile");
        SoundEngine.Post("Hum", null);
        // Who has marched past in the meantime isn't heard either, nor who rests.
        SoundEngine.StopPlaying(SoundEngine.Post(NameHash.Of("March"), null, SoundEngine.TellEnd, Tell, "march"), 300);
        SoundEngine.Post("March", null);
        SoundEngine.Act(NameHash.Of("March"), SoundAction.Pause, null);
        // Zero seconds mix no buffer and just run two frames. The stopped march must end in them,
        // although its fade of 300 ms gets no sound to pass in.
        sounds.Hear(0);
        Assert.Equal(["march"], told);
        SoundEngine.Wake();
        // "before" gives 0.2, and the hum is still coming in with at most 0.05. Had "meanwhile"
        // started late, its 0.2 would break the upper bound.
        Assert.InRange(sounds.Hear(0.1f).Left, 0.2f, 0.25f);
        // A short sound posted during the suspension is ended unheard, while loops posted then
        // wait for the waking.
        Assert.Equal(["march", "meanwhile"], told);
        // "before" has now had 0.5 + 0.1 + 0.5 s and is over, which leaves the hum.
        Assert.Equal(0.1f, sounds.Hear(0.5f).Left);
        Assert.Equal(["march", "meanwhile", "before"], told);
        // The paused march has outlasted the suspension and joins the hum: 0.4 + 0.1 = 0.5.
        SoundEngine.Act(NameHash.Of("March"), SoundAction.Resume, null);
        Assert.Equal(0.5f, sounds.Hear(0.5f).Left);
    }

    [Fact]
    public void RainIsHeardAgainAfterAClearSky()
    {
        using var sounds = new SoundStage("""
            { "events": [ { "name": "Air", "loop": true, "sounds": [{ "clip": { "asset": "Quiet" }, "group": "Sky", "value": "Rain" }] } ],
              "states": [{ "name": "Sky", "values": ["Clear", "Rain"] }] }
            """, """, { "type": "AmbientSound", "fields": { "eventName": "Air", "bank": "Sounds" } }""");
        // The component loads the bank and starts its event, so the test itself calls neither Load
        // nor Post.
        var place = sounds.MakeThing();
        // Air has no sound for Clear. The event has to live on with nothing to play, or the second
        // Rain would stay silent.
        foreach (var (sky, heard) in new[] { ("Clear", 0f), ("Rain", 0.1f), ("Clear", 0), ("Rain", 0.1f) })
        {
            SoundEngine.SetState("Sky", sky);
            Assert.Equal(heard, sounds.Hear(0.5f).Left);
        }
        SoundEngine.SetState("Sky", "Clear");
        sounds.Hear(0.5f);
        // Once its object is gone the event may not wait for rain any longer, even though it is
        // silent at this moment.
        EngineObject.DestroyNow(place);
        SoundEngine.SetState("Sky", "Rain");
        Assert.Equal(0, sounds.Hear(0.5f).Left);
    }

    [Fact]
    public void AnAmbientSoundGivesBackOnlyTheBankThatItHasGot()
    {
        using var log = new LogLines();
        using var sounds = new SoundStage("{}", """, { "type": "AmbientSound", "fields": { "bank": "Late" } }""");
        // No bank of this name can be found yet, so this object gets none.
        var early = sounds.MakeThing();
        using var content = new ContentFolder();
        content.Write("Late.data.json", """{ "type": "SoundBank", "fields": { "events": [{ "name": "Hit", "sounds": [{}] }] } }""");
        SoundBanks.Packages = [content.Pack()];
        var later = sounds.MakeThing();
        // If this object gave back a bank it never got, it would use up the one count held by the
        // later object, and the event would be unknown below.
        EngineObject.DestroyNow(early);
        // The sound has no clip, but the id depends only on whether the event is known.
        Assert.NotEqual(0u, SoundEngine.Post("Hit", null));
        EngineObject.DestroyNow(later);
        Assert.Equal(0u, SoundEngine.Post("Hit", null));
    }

    [Fact]
    public void SilentMusicOutlivesACrowdOfShortSounds()
    {
        using var sounds = new SoundStage("""
            { "events": [ { "name": "Song", "loop": true, "sounds": [{ "clip": { "asset": "Loud" } }], "drives": [{ "parameter": "Music" }] },
                          { "name": "Hit", "sounds": [{ "clip": { "asset": "Quiet" } }] } ] }
            """);
        SoundBanks.Load("Sounds");
        // Makes the song silent, though as a loop it may become audible again at any time.
        SoundEngine.SetParameter("Music", 0);
        SoundEngine.Post("Song", null);
        var ended = 0;
        for (var i = 0; i < 100; i++)
            SoundEngine.Post(NameHash.Of("Hit"), null, SoundEngine.TellEnd, (_, _, _) => ended++);
        sounds.Hear(0.1f);
        // Of 100 hits 64 go on and 36 end long before their second is over. The song is the oldest
        // and quietest of all and still must not be given up for them.
        Assert.Equal(36, ended);
        // Lets the remaining hits run out, so that whatever is heard next can only be the song.
        sounds.Hear(1);
        SoundEngine.SetParameter("Music", 100);
        Assert.NotEqual(0, sounds.Hear().Left);
    }

    [Fact]
    public void BanksAreCountedAndFaultyOnesSpoilNothing()
    {
        using var log = new LogLines();
        using var sounds = new SoundStage("""
            { "events": [ { "name": "Gone", "sounds": [{ "clip": { "asset": "Nowhere" } }, { "clip": { "asset": "Broken" } }] },
                          { "name": "Hum", "loop": true, "sounds": [{ "clip": { "asset": "Quiet" } }] } ] }
            """);
        Assert.False(SoundBanks.Load("Missing"));
        // The second request fails like the first but must not log again, which the check for a
        // single line below relies on.
        Assert.False(SoundBanks.Load("Missing"));
        // Banks may also lie in bundles that nobody has opened yet.
        using var extra = new ContentFolder();
        extra.Write("Extra.data.json", """{ "type": "SoundBank", "fields": {} }""");
        SoundBanks.Packages = [extra.Pack()];
        Assert.True(SoundBanks.Load("Extra"));
        Assert.Single(log.Lines, l => l.Contains("\"Missing\""));
        // Raises the bank's count to 2. The faulty clips are reported once, not once for each
        // Load.
        Assert.True(SoundBanks.Load("Sounds") && SoundBanks.Load("Sounds"));
        Assert.Equal((1, 1), (log.Lines.Count(l => l.Contains("Nowhere")), log.Lines.Count(l => l.Contains("Broken") && l.Contains("WAV"))));
        var ended = 0;
        // Neither clip can be used, yet the event is known: it gets an id and its end is told at
        // once, so nobody waits for it in vain.
        Assert.NotEqual(0u, SoundEngine.Post("Gone", null, SoundEngine.TellEnd, (_, _, _) => ended++));
        SoundEngine.Post("Hum", null);
        Assert.Equal((0.1f, 1), (sounds.Hear().Left, ended));
        // The count falls from 2 to 1, and the events stay known.
        SoundBanks.Unload("Sounds");
        Assert.NotEqual(0u, SoundEngine.Post("Gone", null));
        SoundBanks.Unload("Sounds");
        // At 0 the events are unknown, but the hum that already plays isn't cut off.
        Assert.Equal((0u, 0.1f), (SoundEngine.Post("Gone", null), sounds.Hear().Left));
        SoundBanks.Load("Sounds");
        SoundBanks.ReloadAll();
        Assert.NotEqual(0u, SoundEngine.Post("Gone", null));
        // Unlike Unload this also silences what plays, within the 0.02 s that Hear lasts.
        SoundBanks.SilenceAll();
        Assert.Equal((0u, 0), (SoundEngine.Post("Gone", null), sounds.Hear().Left));
    }

    /// <summary>As when a player goes to the gates and is back at once.</summary>
    [Fact]
    public void WhenAllBanksGoTheTuneFadesAwayAndLeavesTheNextOneAlone()
    {
        using var sounds = new SoundStage("""
            { "events": [ { "name": "Song", "loop": true, "sounds": [{ "clip": { "asset": "Other" } }], "drives": [{ "parameter": "Music" }] } ],
              "parameters": [{ "name": "Music", "start": 50 }] }
            """);
        SoundBanks.Load("Sounds");
        var (player, ended) = (new GameObject("Player"), 0);
        SoundEngine.Post(NameHash.Of("Song"), player, SoundEngine.TellEnd, (_, _, _) => ended++);
        Assert.Equal(0.2f, sounds.Hear().Left);
        SoundBanks.UnloadAll();
        EngineObject.DestroyNow(player);
        // After 0.15 s half of 0.2 is left, as in an even fade of 0.3 s. The end of the player
        // must neither cut it short nor start it anew.
        Assert.Equal(0.1f, sounds.Hear(0.15f).Left);
        SoundBanks.Load("Sounds");
        SoundEngine.Post("Song", null);
        // 0.35 s after UnloadAll the old tune is over and the new one stands alone at 0.4 * 0.5 =
        // 0.2. The counter stays at 0, since UnloadAll leaves the old tune's end untold.
        Assert.Equal((0.2f, 0), (sounds.Hear(0.2f).Left, ended));
    }

    [Fact]
    public void WithoutASoundDeviceTimePassesAllTheSame()
    {
        using var log = new LogLines();
        var mixer = new Mixer();
        // Makes opening fail even on a machine with a sound device. It has to come before Open,
        // which picks the driver.
        SDL3.SDL_SetHint(SDL3.SDL_HINT_AUDIO_DRIVER, "no such driver"u8);
        using var output = SoundOutput.Open(mixer, audible: true);
        Assert.Single(log.Lines, l => l.Contains("no sound device"));
        // 9600 frames at 48000 a second last 0.2 s.
        var voice = new Voice(new SoundData(1, 48000, 9600, new float[9600]), loop: false);
        mixer.Send(new VoiceCommand(voice, VoiceOrder.Start));
        output!.Suspend();
        Thread.Sleep(50);
        var clock = Stopwatch.StartNew();
        // Waits up to 300 ms, longer than the voice needs, to show that time stands still for it
        // while suspended.
        while (!voice.HasEnded && clock.ElapsedMilliseconds < 300)
            Thread.Sleep(5);
        Assert.False(voice.HasEnded);
        output.Wake();
        // The loop leaves as soon as the voice ends; the whole minute is there only for a busy
        // machine.
        while (!voice.HasEnded && clock.ElapsedMilliseconds < 60_000)
            Thread.Sleep(5);
        Assert.True(voice.HasEnded);
    }

    [Fact]
    public void MoreIsKeptReadyOnlyAfterTheDeviceHasRunDry()
    {
        var reserve = new SoundReserve();
        var now = 0.0;
        // Fetches after each of the waits, in milliseconds, and returns the reserve that results.
        // The time runs on from call to call, so each row of waits follows the one before.
        int After(params double[] waits)
        {
            foreach (var wait in waits)
                reserve.Fetch(now += wait, full: reserve.Milliseconds);
            return reserve.Milliseconds;
        }
        // A gap of 2000 ms right at the beginning must not count as running dry.
        double[] begins = [0, 2000, .. Enumerable.Repeat(10.0, 8)];

        Assert.Equal(50, After(begins));
        Assert.Equal(50, After(10, 49, 10, 49));
        // 51 exceeds the reserve of 50 and raises it to 100; after that 99 is still covered.
        Assert.Equal(100, After(10, 51, 10, 99));
        // A rest keeps what was learnt: after a minute and a new beginning the reserve is still
        // 100.
        reserve.Rest();
        now += 60_000;
        Assert.Equal(100, After(begins));
        Assert.Equal(150, After(101, 10));
        // The reserve stays at 150, although 1000 ms is far more than it covers.
        Assert.Equal(150, After(1000, 10));
    }

    [Fact]
    public void ALongSoundIsDecodedWhileItPlaysAndRepeats()
    {
        var file = File.ReadAllBytes(Path.Combine(Path.GetDirectoryName(Here())!, "Rising.ogg"));
        var whole = SoundData.Read(file)!;
        // 33075 frames at 22050 a second are 1.5 s.
        Assert.Equal((1, 22050, 33075L), (whole.Channels, whole.Rate, whole.Frames));
        float[] Play(SoundData data, float from)
        {
            var mixer = new Mixer();
            var voice = new Voice(data, loop: true) { Left = 1, Right = 1, Pitch = 1.3f };
            mixer.Send(new VoiceCommand(voice, VoiceOrder.Start));
            mixer.Send(new VoiceCommand(voice, VoiceOrder.Seek, from));
            var heard = new List<float>();
            var buffer = new float[960];
            // 300 buffers of 10 ms are 3 s, which at pitch 1.3 use up 3.9 s of a sound of 1.5 s.
            // It passes its end at least twice, so the seam of the loop is compared as well.
            for (var i = 0; i < 300; i++)
            {
                mixer.Mix(buffer);
                heard.AddRange(buffer);
            }
            return [.. heard];
        }
        // The second sound has no samples, just the encoded file, and so must be decoded while it
        // is mixed.
        var (decoded, streamed) = (Play(whole, 0.5f), Play(whole with { Samples = [], Encoded = file }, 0.5f));
        // Makes sure that something is heard at all, since two silent results would also agree.
        Assert.InRange(decoded.Max(), 0.4f, 0.6f);
        Assert.True(decoded.Zip(streamed).Max(p => Math.Abs(p.First - p.Second)) < 0.01f);
    }

    /// <summary>
    /// The compiler fills in the path of this source file, next to which the sound file has to lie.
    /// </summary>
    private static string Here([CallerFilePath] string path = "") => path;
}
