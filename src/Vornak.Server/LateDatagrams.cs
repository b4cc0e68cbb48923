/*
 * Holds datagrams back until they are due, then hands them to a callback. Add queues each one by
 * its due time, and a single background thread sleeps until the earliest is due and sends it
 * outside the lock. The queue itself is that lock.
 */
using System.Net;
using Vornak.Net;

namespace Vornak.Server;

/// <summary>Datagrams that a bad line holds up.</summary>
sealed class LateDatagrams
{
    public delegate void Sender(ReadOnlySpan<byte> datagram, SocketAddress address);

    readonly PriorityQueue<(byte[] Datagram, SocketAddress Address), double> waiting = new();
    readonly Sender send;

    public LateDatagrams(Sender send)
    {
        this.send = send;
        new Thread(Deliver) { Name = "Late datagrams", IsBackground = true }.Start();
    }

    public void Add(byte[] datagram, SocketAddress address, int milliseconds)
    {
        lock (waiting)
        {
            waiting.Enqueue((datagram, address), Clock.Seconds + milliseconds / 1000.0);
            Monitor.Pulse(waiting);
        }
    }

    void Deliver()
    {
        while (true)
        {
            (byte[] Datagram, SocketAddress Address) next;
            lock (waiting)
            {
                // Add wakes this wait, since its datagram may be due before the one awaited.
                // Rounding up makes 0.3 ms into 1, so the thread does not spin.
                while (!waiting.TryPeek(out _, out double due) || due > Clock.Seconds)
                    if (waiting.Count == 0) Monitor.Wait(waiting);
                    else Monitor.Wait(waiting, (int)Math.Ceiling((due - Clock.Seconds) * 1000) is > 0 and var left ? left : 1);
                next = waiting.Dequeue();
            }
            send(next.Datagram, next.Address);
        }
    }
}
