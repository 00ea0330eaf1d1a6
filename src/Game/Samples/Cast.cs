using System;
using Brimhold.Engine;

namespace Brimhold.Game.Samples;

/// <summary>Brings the figures of a story to their places and ties them to the tracks of its director, which stands behind it.</summary>
public sealed class Cast : Behaviour
{
    [Serializable]
    public struct Role
    {
        /// <summary>The track's name.</summary>
        public string track;
        public GameObject? model;
        public Transform? place;
    }

    [Stored] private Role[] roles = [];

    protected override void Awake()
    {
        if (GetComponent<Director>() is not { Timeline: { } timeline } director)
            return;
        foreach (var role in roles)
        {
            if (role.model == null || role.place == null || Array.Find(timeline.Outputs, o => o.Name == role.track) is not { Track: { } track })
                continue;
            director.SetBinding(track, Copy(role.model, role.place));
        }
    }
}
