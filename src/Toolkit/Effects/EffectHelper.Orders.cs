using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Effects;

// What is asked of the pool, until the effect comes.
public abstract partial class EffectHelper
{
    /// <param name="Time">Seconds; 0: until it is cleared.</param>
    /// <param name="Follow">Counts only for an effect that follows; it may have ended by the time.</param>
    private readonly record struct Wish(float Time, Action<GameObject?>? Callback, Action? Completed, Vector3 Position, GameObject? Follow = null, bool Follows = false)
    {
        /// <returns>Whether there is still a place for it.</returns>
        public bool Place(Transform effect)
        {
            if (!Follows)
            {
                effect.Position = Position;
                return true;
            }
            if (!Follow)
                return false;
            effect.SetParent(Follow.Transform, false);
            effect.LocalPosition = effect.LocalEulerAngles = Vector3.Zero;
            return true;
        }
    }

    /// <summary>Orders are used again and again, so that an effect that lies ready in the pool costs no memory.</summary>
    private sealed class Order
    {
        private static readonly Stack<Order> spare = [];

        private readonly Action<EngineObject?> onArrival;
        private Wish wish;

        /// <summary>Numbers of effects begin anew with each run.</summary>
        private int id, asked;

        private Order() => onArrival = Arrive;

        /// <returns>What the pool is to call, once.</returns>
        public static Action<EngineObject?> For(int id, in Wish wish)
        {
            if (!spare.TryPop(out var order))
                order = new Order();
            (order.id, order.asked, order.wish) = (id, run, wish);
            return order.onArrival;
        }

        private void Arrive(EngineObject? asset)
        {
            var (number, began, wanted) = (id, asked, wish);
            wish = default;
            spare.Push(this);
            Show(asset, number, began, wanted);
        }
    }
}
