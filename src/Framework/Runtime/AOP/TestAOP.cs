using Brimhold.Engine;
using Quarn.Runtime;
using Quarn.Runtime.Driving.AOP;

/// <summary>A sample of calls through the invocation proxy, to be put on an object.</summary>
public class TestAOP : Behaviour
{
    protected override void Start()
    {
        var target = new MyAOP();
        target.SetA(5);
        InvocationProxy.Instance.SetProxy(new LogInvocationHandler(), target, nameof(MyAOP.SetA), [5]);
        InvocationProxy.Instance.Invoke();
        target.SetA(6);
    }

    public class MyAOP
    {
        public int mA;

        public void SetA(int a)
        {
            mA = a;
            Log.Error("a = {0}", a);
        }
    }
}
