/*
 * Checks that once Precompiler.Compile has gone over this test assembly, a first interface call
 * and first generic calls with a struct and with a string make the runtime compile no further
 * method on the calling thread.
 */
using System.Runtime;
using Vornak.Engine.Platform;

namespace Vornak.Engine.Tests.Platform;

public class PrecompilerTests
{
    interface IAnswer { int Answer(); }

    sealed class Plain : IAnswer { public int Answer() => 42; }

    readonly record struct Value(int Number);

    static class Kept<T> { public static readonly List<T> Values = []; }

    static int CountOf<T>(T added)
    {
        Kept<T>.Values.Add(added);
        return Kept<T>.Values.Count;
    }

    [Fact]
    public void First_calls_compile_nothing()
    {
        Precompiler.Compile([typeof(PrecompilerTests).Assembly]);
        IAnswer plain = new Plain();
        long before = JitInfo.GetCompiledMethodCount(currentThread: true);
        int sum = plain.Answer() + CountOf(new Value(1)) + CountOf("text");
        long compiled = JitInfo.GetCompiledMethodCount(currentThread: true) - before;
        // 42 + 1 + 1: Kept<Value> and Kept<string> hold separate lists, so both counts are 1.
        Assert.Equal(44, sum);
        Assert.Equal(0, compiled);
    }
}
